import { NotRunError } from './answerQuery'
import { CONNECTION_CLOSED } from './turns'
import { WaitingRuns } from './waitingRuns'

interface Slot {
  free(): void
}

/**
 * The sessions that a pool has beside the user's. Runs wait here and not in the pool, where they would time
 * out on a healthy server and couldn't be cancelled.
 */
export class SessionSlots {
  private readonly line = new WaitingRuns((_run: { queryId?: string }) => this.admit())

  constructor(private count: number) {}

  take(queryId?: string): Promise<Slot> {
    return this.line.take({ queryId })
  }

  /** Returns whether the query was still waiting. */
  cancel(queryId: string): boolean {
    return this.line.cancel(queryId)
  }

  close(): void {
    this.line.refuse(new NotRunError(CONNECTION_CLOSED))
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
