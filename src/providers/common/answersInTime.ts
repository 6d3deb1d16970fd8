import type { Duplex } from 'node:stream'

/** A line can fall silent without an end. A server that needs longer for its smallest answer is out of reach. */
export const SILENCE_MS = 3000

/** After this time, a server that goes on is told to stop again: it doesn't listen between two statements of a text. */
export const INSISTING_MS = 1000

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
  line: Duplex & { bytesRead?: number },
  isIdle: () => Promise<boolean>,
  patienceMs = ENDING_MS,
): Promise<void> => {
  const settled = answer.catch(() => {})
  while (!(await answersInTime(settled, patienceMs))) {
    const { bytesRead } = line
    if (!(await isIdle()) || (await answersInTime(settled, Math.min(patienceMs, SILENCE_MS)))) continue
    // The rest of a long result may still be on its way.
    if (line.bytesRead !== bytesRead) continue
    line.destroy()
    return
  }
}
