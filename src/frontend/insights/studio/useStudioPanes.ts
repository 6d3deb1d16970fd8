import { useCallback, useEffect, useRef, useState } from 'react'
import {
  type InsightsPanes,
  loadInsightsPanesState,
  saveInsightsPanesState,
} from '@/frontend/state/workbench/panes/panes'
import { transitionInsightsPresentMode } from '@/frontend/state/workbench/panes/presentMode'
import { useWorkbenchStore } from '@/frontend/state/workbench/workbenchStore'

/** The panes beside the canvas: remembered, and out of the way while presenting. */
export const useStudioPanes = () => {
  const presentMode = useWorkbenchStore((state) => state.presentMode)
  const [panes, setPanes] = useState(() =>
    transitionInsightsPresentMode({ ...loadInsightsPanesState(), snapshot: null }, presentMode),
  )
  const lastMode = useRef(presentMode)
  useEffect(() => {
    if (presentMode === lastMode.current) return
    lastMode.current = presentMode
    setPanes((panes) => transitionInsightsPresentMode(panes, presentMode))
  }, [presentMode])

  const togglePane = useCallback(
    (pane: keyof InsightsPanes) => {
      const toggled = { ...panes, [pane]: !panes[pane] }
      setPanes(toggled)
      if (!presentMode) saveInsightsPanesState(toggled)
    },
    [panes, presentMode],
  )
  return { panes, togglePane }
}
