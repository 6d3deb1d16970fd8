/** Chromium limits an element to 33 million screen pixels. Zoomed, a page pixel takes several of them. */
const TALLEST = 8_000_000

interface ScrollScale {
  /** The height of the element that gives the scroll bar its length. */
  canvasHeight: number
  /** How far the rows move for each pixel of the scroll bar. */
  ratio: number
  /** How far the rows can be scrolled. */
  lastTop: number
}

/** Fits rows of any total height into an element of limited height. */
export const scrollScale = (rowsHeight: number, viewHeight: number): ScrollScale => {
  const canvasHeight = Math.min(rowsHeight, TALLEST)
  const lastTop = Math.max(0, rowsHeight - viewHeight)
  return { canvasHeight, lastTop, ratio: lastTop === 0 ? 1 : lastTop / (canvasHeight - viewHeight) }
}
