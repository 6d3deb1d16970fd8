import { type UIEvent, useLayoutEffect, useRef } from 'react'
import { useInsightsStore } from '@/frontend/insights/insightsStore'
import { useWorkbenchStore } from '@/frontend/state/workbench/workbenchStore'

/** How far each open dashboard is scrolled, by its home. */
const places = new Map<string, number>()

/**
 * For the element that scrolls a dashboard: behind another tab it keeps its place. A presentation, which nobody may
 * be there to scroll, begins at the top.
 */
export const useKeptPlace = () => {
  const ref = useRef<HTMLDivElement>(null)
  const homeId = useInsightsStore((state) => state.homeId)
  const presentMode = useWorkbenchStore((state) => state.presentMode)
  useLayoutEffect(() => {
    ref.current?.scrollTo({ top: presentMode ? 0 : (places.get(homeId) ?? 0), behavior: 'instant' })
  }, [homeId, presentMode])
  const onScroll = ({ currentTarget }: UIEvent) => {
    if (!presentMode) places.set(homeId, currentTarget.scrollTop)
  }
  return { ref, onScroll }
}
