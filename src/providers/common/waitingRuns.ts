import { NotRunError } from './answerQuery'

interface Waiter<Run, Turn> {
  run: Run
  resolve(turn: Turn): void
  reject(error: Error): void
}

/** Runs that wait for a session, in their order. Here they can be cancelled, and no client times them out. */
export class WaitingRuns<Run extends { queryId?: string }, Turn> {
  private waiting: Waiter<Run, Turn>[] = []

  /** `admit` returns undefined as long as the run must wait. */
  constructor(private readonly admit: (run: Run) => Turn | undefined) {}

  take(run: Run): Promise<Turn> {
    return new Promise((resolve, reject) => {
      this.waiting.push({ run, resolve, reject })
      this.advance()
    })
  }

  has(isMeant: (run: Run) => boolean): boolean {
    return this.waiting.some(({ run }) => isMeant(run))
  }

  /** To be called whenever a session is free. */
  advance(): void {
    for (let first = this.waiting[0]; first; first = this.waiting[0]) {
      const turn = this.admit(first.run)
      if (!turn) return
      this.waiting.shift()
      first.resolve(turn)
    }
  }

  /** Returns whether the query was still waiting. */
  cancel(queryId: string): boolean {
    const waiter = this.waiting.find(({ run }) => run.queryId === queryId)
    this.waiting = this.waiting.filter((each) => each !== waiter)
    waiter?.reject(new NotRunError('Query cancelled.'))
    this.advance()
    return waiter !== undefined
  }

  refuse(error: Error, isMeant = (_run: Run) => true): void {
    const refused = this.waiting.filter(({ run }) => isMeant(run))
    this.waiting = this.waiting.filter((waiter) => !refused.includes(waiter))
    for (const { reject } of refused) reject(error)
  }
}
