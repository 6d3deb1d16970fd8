import { setTimeout } from 'node:timers/promises'
import { readErrorCode } from '@/shared/errorCode'

const RETRY_MS = 200
/** Others may hold the rest of the server's sessions, for as long as they like. */
const PATIENCE_MS = 30_000

/**
 * Many servers allow a login only a few sessions, and refuse the next one. Whoever needs it then waits for one that
 * others here are done with.
 */
export class ScarceSessions {
  private last: Promise<unknown> = Promise.resolve()
  private readonly savings: (() => void)[] = []

  /** The codes with which the server refuses a session that is one too many. */
  constructor(private readonly refusals: readonly string[]) {}

  /** Has a pool close the sessions that nobody uses, whenever there are too few. */
  onShortage(endIdle: () => void): void {
    this.savings.push(endIdle)
  }

  async open<Session>(connect: () => Promise<Session>): Promise<Session> {
    try {
      return await connect()
    } catch (error) {
      if (!this.isRefusal(error)) throw error
      const opening = this.last.then(() => this.retry(connect, error))
      this.last = opening.catch(() => {})
      return opening
    }
  }

  private async retry<Session>(connect: () => Promise<Session>, refusal: unknown): Promise<Session> {
    const end = performance.now() + PATIENCE_MS
    while (performance.now() < end) {
      for (const endIdle of this.savings) endIdle()
      await setTimeout(RETRY_MS)
      try {
        return await connect()
      } catch (error) {
        if (!this.isRefusal(error)) throw error
      }
    }
    throw refusal
  }

  private isRefusal(error: unknown): boolean {
    return this.refusals.includes(readErrorCode(error))
  }
}
