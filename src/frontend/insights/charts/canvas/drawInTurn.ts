/** Charts draw for so long in one frame. */
const SHARE_MS = 30

const waiting = new Set<() => void>()

const drawSome = () => {
  const end = performance.now() + SHARE_MS
  try {
    for (const draw of waiting) {
      drawNow(draw)
      if (performance.now() > end) break
    }
  } finally {
    if (waiting.size > 0) requestAnimationFrame(drawSome)
  }
}

/** Before the next frame, but many charts that change together take several. Asked twice, it draws once. */
export const drawInTurn = (draw: () => void): void => {
  if (waiting.size === 0) queueMicrotask(drawSome)
  waiting.add(draw)
}

/** Does what still waits for its turn. */
export const drawNow = (draw: () => void): void => {
  if (waiting.delete(draw)) draw()
}

export const dropDrawing = (draw: () => void): void => {
  waiting.delete(draw)
}
