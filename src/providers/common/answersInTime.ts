import type { Duplex } from 'node:stream'

/** A line can fall silent without an end. A server that needs longer for its smallest answer is out of reach. */
export const SILENCE_MS = 3000

/** How long a server may take to end a statement that it was told to stop, and to undo what it has changed. */
export const ENDING_MS = 10_000

/** Whether the server has answered, and without an error. */
export const answersInTime = async (answer: Promise<unknown>, timeoutMs = SILENCE_MS): Promise<boolean> => {
  let timer: NodeJS.Timeout | undefined
  const silence = new Promise<boolean>((resolve) => {
    timer = setTimeout(resolve, timeoutMs, false)
  })
  const answered = answer.then(
    () => true,
    () => false,
  )
  try {
    return await Promise.race([answered, silence])
  } finally {
    clearTimeout(timer)
  }
}

/**
 * Waits for an answer, however long the server needs for it, and cuts the line if it has died. `isIdle` asks on another
 * line whether the server is done.
 */
export const cutDeadLine = async (
  answer: Promise<unknown>,
  line: Duplex,
  isIdle: () => Promise<boolean>,
): Promise<void> => {
  const settled = answer.catch(() => {})
  while (!(await answersInTime(settled, ENDING_MS))) {
    // The answer may still be on its way.
    if ((await isIdle()) && !(await answersInTime(settled))) {
      line.destroy()
      return
    }
  }
}
