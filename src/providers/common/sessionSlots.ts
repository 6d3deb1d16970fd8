import { CONNECTION_CLOSED } from './turns'
import { WaitingRuns } from './waitingRuns'

/**
 * The sessions that a pool has beside the user's. Runs wait here and not in the pool, where they would time
 * out on a healthy server.
 */
export class SessionSlots {
  private readonly line = new WaitingRuns((_asked: { signal?: AbortSignal }) => this.admit())

  constructor(private free: number) {}

  /** Does the work as soon as a session is free for it. The signal ends only the wait. */
  async use<T>(work: () => Promise<T>, signal?: AbortSignal): Promise<T> {
    await this.line.take({ signal })
    try {
      return await work()
    } finally {
      this.free += 1
      this.line.advance()
    }
  }

  close(): void {
    this.line.refuse(new Error(CONNECTION_CLOSED))
  }

  private admit(): true | undefined {
    if (this.free === 0) return undefined
    this.free -= 1
    return true
  }
}
