import { type CSSProperties, type RefObject, useEffect, useEffectEvent, useMemo, useState } from 'react'
import { enter, type VisualMotion } from '@/frontend/insights/motion/entrance'
import { computeTileStaggerDelay, resolveTileRevealState, type Sighting } from './tileReveal'
import type { DashboardAnimation } from './useDashboardAnimation'

const TILE_ENTRANCE_MS = 320
/** A tile whose rows take longer shows that it is loading. */
const PATIENCE_MS = 900
const VISUAL_FOLLOWS_AFTER_MS = 90

interface RevealedTile {
  containerRef: RefObject<HTMLElement | null>
  /** In reading order. */
  index: number
  isDataReady: boolean
  isInteracting: boolean
}

/** A tile waits unseen until it is in sight and has its rows, then rises into place, and its visual after it. */
export const useDashboardTileReveal = (
  { animationEpoch: epoch, epochStartTimeMs, animationsActiveForEpoch }: DashboardAnimation,
  { containerRef, index, isDataReady, isInteracting }: RevealedTile,
): { style: CSSProperties | undefined; motion: VisualMotion } => {
  const [sighting, setSighting] = useState<Sighting>()
  const [suppressedEpoch, setSuppressedEpoch] = useState<number>()
  // A tile that was shown without its entrance doesn't play it later.
  if ((isInteracting || !animationsActiveForEpoch) && suppressedEpoch !== epoch) setSuppressedEpoch(epoch)

  const delayAt = useEffectEvent((time: number) => computeTileStaggerDelay(index, time - epochStartTimeMs))
  const isAwaited = suppressedEpoch !== epoch && sighting?.epoch !== epoch
  // An observer reports only once that a tile is in view, so each entrance needs a new one.
  useEffect(() => {
    if (!isAwaited || !containerRef.current) return
    const observer = new IntersectionObserver((reports) => {
      const seen = reports.find(({ isIntersecting }) => isIntersecting)
      if (seen) setSighting({ epoch, delayMs: delayAt(seen.time) })
    })
    observer.observe(containerRef.current)
    return () => observer.disconnect()
  }, [isAwaited, epoch, containerRef])

  const { isRevealed, shouldAnimate, delayMs } = resolveTileRevealState({
    animationEpoch: epoch,
    animationsActiveForEpoch,
    sighting,
    suppressedEpoch,
    isDataReady,
  })
  const motion = useMemo(
    () => ({
      animate: shouldAnimate,
      delayMs: delayMs + VISUAL_FOLLOWS_AFTER_MS,
      epoch,
      revealReady: isRevealed,
    }),
    [shouldAnimate, delayMs, epoch, isRevealed],
  )
  if (isRevealed)
    return { style: enter(shouldAnimate ? { epoch, delayMs } : undefined, 'lift', TILE_ENTRANCE_MS), motion }
  const style = isDataReady
    ? { opacity: 0 }
    : enter({ epoch, delayMs: PATIENCE_MS }, 'fade', TILE_ENTRANCE_MS)
  return { style, motion }
}
