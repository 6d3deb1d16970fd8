import { useMemo, useState } from 'react'
import { flushSync } from 'react-dom'
import type { VisualExportHandle } from '@/frontend/insights/charts/visualExportHandle'
import { usePrefersReducedMotion } from '@/frontend/ui/prefersStill'

/** Of the visuals that have one, by tile id. */
export type TileHandles = Map<string, VisualExportHandle>

export interface DashboardAnimation {
  /** Numbers the entrances. A tile comes in once in each. */
  animationEpoch: number
  epochStartTimeMs: number
  animationsActiveForEpoch: boolean
  isExporting: boolean
  prefersReducedMotion: boolean
  /** Also where the dashboard doesn't animate by itself. */
  replay: () => void
  notifyDataRefreshed: () => void
  /** Every tile stands in its final frame, in sight or not, for as long as this runs. */
  whileExporting: <Result>(capture: () => Promise<Result>) => Promise<Result>
}

const nextFrame = () => new Promise(requestAnimationFrame)

const snapAllTilesForExport = (handles: TileHandles): void => {
  for (const handle of handles.values()) {
    try {
      handle.snapToFinalFrame?.()
    } catch {
      // It is captured as it stands, and the others still get their turn.
    }
  }
}

export const useDashboardAnimation = (animateOnLoad: boolean, handles: TileHandles): DashboardAnimation => {
  const prefersReducedMotion = usePrefersReducedMotion()
  const [isExporting, setIsExporting] = useState(false)
  const [entrance, setEntrance] = useState(() => ({
    epoch: 1,
    startedAt: performance.now(),
    isReplay: false,
  }))

  return useMemo(() => {
    const mayMove = !prefersReducedMotion && !isExporting
    const begin = (isReplay: boolean) => {
      if (!mayMove || !(isReplay || animateOnLoad)) return
      const startedAt = performance.now()
      setEntrance(({ epoch }) => ({ epoch: epoch + 1, startedAt, isReplay }))
    }
    return {
      animationEpoch: entrance.epoch,
      epochStartTimeMs: entrance.startedAt,
      animationsActiveForEpoch: mayMove && (entrance.isReplay || animateOnLoad),
      isExporting,
      prefersReducedMotion,
      replay: () => begin(true),
      notifyDataRefreshed: () => begin(false),
      whileExporting: async (capture) => {
        flushSync(() => setIsExporting(true))
        try {
          snapAllTilesForExport(handles)
          await nextFrame().then(nextFrame)
          return await capture()
        } finally {
          setIsExporting(false)
        }
      },
    }
  }, [entrance, animateOnLoad, isExporting, prefersReducedMotion, handles])
}
