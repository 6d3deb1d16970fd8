/** npm passes on the Ctrl+C that the terminal has already sent to all, so one press may arrive twice. */
const SAME_PRESS_MS = 500
const INSISTING_MS = 5000

/** What Ctrl+C does: the program quits, and its window may ask about unsaved work. Pressed again soon, it ends at once. */
export const createInterrupt = (quit: () => void, end: () => void) => {
  let lastPress = Number.NEGATIVE_INFINITY
  return () => {
    const pause = performance.now() - lastPress
    if (pause < SAME_PRESS_MS) return
    lastPress = performance.now()
    if (pause < INSISTING_MS) end()
    else quit()
  }
}
