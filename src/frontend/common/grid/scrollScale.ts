/** Chromium ends an element at 33 million pixels of the screen, of which a zoomed page takes several for one. */
const TALLEST = 8_000_000

interface ScrollScale {
  /** The height of the element that gives the scroll bar its length. */
  canvasHeight: number
  /** How far the rows move for each pixel of the scroll bar. */
  ratio: number
  /** The end of the way. */
  lastTop: number
}

/** Rows of any height within an element that may not have it. */
export const scrollScale = (rowsHeight: number, viewHeight: number): ScrollScale => {
  const canvasHeight = Math.min(rowsHeight, TALLEST)
  const lastTop = Math.max(0, rowsHeight - viewHeight)
  return { canvasHeight, lastTop, ratio: lastTop === 0 ? 1 : lastTop / (canvasHeight - viewHeight) }
}
