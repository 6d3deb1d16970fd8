/** What a host says of a chart's entrance. */
export interface Reveal {
  /** False holds the chart back. */
  revealReady: boolean
  /** A new number plays the entrance again. */
  animationEpoch: number | undefined
  /** Draw at once, and revealed or not. */
  suppressAnimation: boolean
}

/** What has come of it so far. */
export interface Revealed {
  epoch: number | undefined
  isDrawn: boolean
}

interface DrawingPlan {
  /** From an empty chart the entrance plays again. */
  isClearedFirst: boolean
  drawing: 'none' | 'still' | 'animated'
  revealed: Revealed
}

export const planDrawing = (
  { revealReady, animationEpoch, suppressAnimation }: Reveal,
  { epoch, isDrawn }: Revealed,
): DrawingPlan => {
  const isNewEpoch = animationEpoch !== undefined && animationEpoch !== epoch
  const seenEpoch = animationEpoch ?? epoch
  if (suppressAnimation) {
    return { isClearedFirst: false, drawing: 'still', revealed: { epoch: seenEpoch, isDrawn: true } }
  }
  const isClearedFirst = isNewEpoch && isDrawn
  // The epoch stays unseen until the chart is revealed, so that its entrance is still to come.
  return revealReady
    ? { isClearedFirst, drawing: 'animated', revealed: { epoch: seenEpoch, isDrawn: true } }
    : { isClearedFirst, drawing: 'none', revealed: { epoch, isDrawn: isDrawn && !isClearedFirst } }
}
