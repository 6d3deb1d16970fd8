/** How the host controls a chart's entrance. */
export interface Reveal {
  /** False holds the chart back. */
  revealReady: boolean
  /** A new number plays the entrance again. */
  animationEpoch: number | undefined
  /** Draw at once and without an entrance, even while `revealReady` is false. */
  suppressAnimation: boolean
}

/** What the chart has shown so far. */
export interface Revealed {
  epoch: number | undefined
  isDrawn: boolean
}

interface DrawingPlan {
  /** The entrance plays again only on an empty chart. */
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
