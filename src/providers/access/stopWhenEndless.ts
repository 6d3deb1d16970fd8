import { runInNewContext } from 'node:vm'

/** Pages of a file can name each other in a circle. Nothing else ends a reader that follows them. */
export const stopWhenEndless = <T>(read: () => T, timeoutMs: number): T => {
  try {
    return runInNewContext('read()', { read }, { timeout: timeoutMs })
  } catch (error) {
    // The one error that comes from the other context is its own: the time is up.
    if (error instanceof Error) throw error
    throw new Error('The file is not a valid database: reading it does not end.', { cause: error })
  }
}
