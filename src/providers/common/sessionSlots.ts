import { CONNECTION_CLOSED } from './turns'
import { WaitingRuns } from './waitingRuns'

interface Slot {
  free(): void
}

/**
 * The sessions that a pool has beside the user's. Runs wait here and not in the pool, where they would time
 * out on a healthy server.
 */
export class SessionSlots {
  private readonly line = new WaitingRuns((_asked: { signal?: AbortSignal }) => this.admit())

  constructor(private count: number) {}

  take(signal?: AbortSignal): Promise<Slot> {
    return this.line.take({ signal })
  }

  close(): void {
    this.line.refuse(new Error(CONNECTION_CLOSED))
  }

  private admit(): Slot | undefined {
    if (this.count === 0) return undefined
    this.count -= 1
    return {
      free: () => {
        this.count += 1
        this.line.advance()
      },
    }
  }
}
