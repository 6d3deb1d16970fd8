/*
 * Keeps one report for the life of the component, feeds it the transform after a render that
 * changed it, and stops it at unmount.
 */
import { useEffect, useLayoutEffect, useRef, useState } from 'react'
import type { GridQueryTransform } from '@/shared/grid/gridQueryTransform'
import { createTransformReport } from './transformReport'

/** Answers what sends the waiting report at once. */
export const useTransformReport = (
  transform: GridQueryTransform,
  onChange: ((transform: GridQueryTransform) => void) | undefined,
): (() => void) => {
  const latest = useRef(onChange)
  // Without this, the report would go on calling the onChange of the first render.
  useLayoutEffect(() => {
    latest.current = onChange
  })
  const [report] = useState(() => createTransformReport(transform, (next) => latest.current?.(next)))
  useEffect(() => report.update(transform), [report, transform])
  useEffect(() => report.stop, [report])
  return report.flush
}
