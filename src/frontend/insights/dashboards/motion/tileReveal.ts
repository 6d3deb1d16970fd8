const INITIAL_TILE_STAGGER_STEP_MS = 45
const INITIAL_TILE_STAGGER_CAP_MS = 360
const LATE_SCROLL_DELAY_MS = 40
const LATE_SCROLL_THRESHOLD_MS = 450

/** Tiles in view when an entrance begins appear one after the other, those scrolled to later at once. */
export const computeTileStaggerDelay = (index: number, elapsedSinceEpochMs: number): number =>
  elapsedSinceEpochMs >= LATE_SCROLL_THRESHOLD_MS
    ? LATE_SCROLL_DELAY_MS
    : Math.min(index * INITIAL_TILE_STAGGER_STEP_MS, INITIAL_TILE_STAGGER_CAP_MS)

/** When a tile was first seen during an entrance. */
export interface Sighting {
  epoch: number
  delayMs: number
}

interface TileRevealInput {
  animationEpoch: number
  animationsActiveForEpoch: boolean
  sighting: Sighting | undefined
  /** The entrance during which the tile was last moved, resized or captured. */
  suppressedEpoch: number | undefined
  isDataReady: boolean
}

interface TileRevealState {
  isRevealed: boolean
  shouldAnimate: boolean
  delayMs: number
}

export const resolveTileRevealState = (input: TileRevealInput): TileRevealState => {
  const { animationEpoch, sighting } = input
  if (!input.animationsActiveForEpoch || input.suppressedEpoch === animationEpoch) {
    return { isRevealed: true, shouldAnimate: false, delayMs: 0 }
  }
  return sighting?.epoch === animationEpoch && input.isDataReady
    ? { isRevealed: true, shouldAnimate: true, delayMs: sighting.delayMs }
    : { isRevealed: false, shouldAnimate: false, delayMs: 0 }
}
