import { useCallback, useEffect, useRef, useState } from 'react'
import {
  type InsightsPanes,
  loadInsightsPanesState,
  saveInsightsPanesState,
} from '@/frontend/state/workbench/panes/panes'
import { transitionInsightsPresentMode } from '@/frontend/state/workbench/panes/presentMode'
import { useWorkbenchStore } from '@/frontend/state/workbench/workbenchStore'
import { useSize } from '@/frontend/ui/useSize'

/** Both panes and a canvas that shows its shelves whole. */
const ROOM_PX = 670

/**
 * The panes beside the canvas: remembered, and out of the way while presenting or where there is no room for all.
 * `room` belongs on the box that holds them.
 */
export const useStudioPanes = () => {
  const { ref: room, width } = useSize()
  const presentMode = useWorkbenchStore((state) => state.presentMode)
  const isCanvasAlone = presentMode || (width > 0 && width < ROOM_PX)
  const [panes, setPanes] = useState(() =>
    transitionInsightsPresentMode({ ...loadInsightsPanesState(), snapshot: null }, isCanvasAlone),
  )
  const wasCanvasAlone = useRef(isCanvasAlone)
  useEffect(() => {
    if (isCanvasAlone === wasCanvasAlone.current) return
    wasCanvasAlone.current = isCanvasAlone
    setPanes((panes) => transitionInsightsPresentMode(panes, isCanvasAlone))
  }, [isCanvasAlone])

  const togglePane = useCallback(
    (pane: keyof InsightsPanes) => {
      const toggled = { ...panes, [pane]: !panes[pane] }
      setPanes(toggled)
      if (!isCanvasAlone) saveInsightsPanesState(toggled)
    },
    [panes, isCanvasAlone],
  )
  return { room, panes, togglePane }
}
