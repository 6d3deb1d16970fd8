import { useMemo, useState } from 'react'
import { usePrefersReducedMotion } from '@/frontend/ui/prefersStill'

export interface DashboardAnimation {
  /** Numbers the entrances. A tile comes in once in each. */
  animationEpoch: number
  epochStartTimeMs: number
  animationsActiveForEpoch: boolean
  prefersReducedMotion: boolean
  /** Plays the entrance again, even if the dashboard's own animations are off. */
  replay: () => void
  notifyDataRefreshed: () => void
}

const startEntrance = (dashboardId: string, epoch = 1, isReplay = false) => ({
  epoch,
  startedAt: performance.now(),
  isReplay,
  dashboardId,
})

/** The entrance plays once for each id: a new dashboard gets its own with the first save. */
export const useDashboardAnimation = (dashboardId: string, animateOnLoad: boolean): DashboardAnimation => {
  const prefersReducedMotion = usePrefersReducedMotion()
  const [entrance, setEntrance] = useState(() => startEntrance(dashboardId))
  if (entrance.dashboardId !== dashboardId) setEntrance(startEntrance(dashboardId, entrance.epoch + 1))

  return useMemo(() => {
    const begin = (isReplay: boolean) => {
      if (prefersReducedMotion || !(isReplay || animateOnLoad)) return
      setEntrance(({ epoch }) => startEntrance(dashboardId, epoch + 1, isReplay))
    }
    return {
      animationEpoch: entrance.epoch,
      epochStartTimeMs: entrance.startedAt,
      animationsActiveForEpoch: !prefersReducedMotion && (entrance.isReplay || animateOnLoad),
      prefersReducedMotion,
      replay: () => begin(true),
      notifyDataRefreshed: () => begin(false),
    }
  }, [entrance, animateOnLoad, prefersReducedMotion, dashboardId])
}
