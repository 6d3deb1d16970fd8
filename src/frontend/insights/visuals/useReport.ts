import { useLayoutEffect } from 'react'
import type { VisualEditing, VisualReport } from './visual'

/** Tells the studio what is drawn, until that is removed. Pass the same report from render to render. */
export const useReport = (editing: VisualEditing | undefined, report: VisualReport): void => {
  const onReport = editing?.onReport
  useLayoutEffect(() => {
    onReport?.(report)
    return () => onReport?.({})
  }, [onReport, report])
}
