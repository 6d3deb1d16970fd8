interface Waiter<Asked, Turn> {
  asked: Asked
  resolve(turn: Turn): void
  reject(error: Error): void
}

/** Those who wait for a session, in their order. Here they can be stopped, and no client times them out. */
export class WaitingRuns<Asked extends { signal?: AbortSignal }, Turn> {
  private waiting: Waiter<Asked, Turn>[] = []

  /** `admit` returns undefined as long as the run must wait. */
  constructor(private readonly admit: (asked: Asked) => Turn | undefined) {}

  take(asked: Asked): Promise<Turn> {
    const { signal } = asked
    return new Promise((resolve, reject) => {
      signal?.throwIfAborted()
      signal?.addEventListener('abort', () => this.refuse(signal.reason, (each) => each === asked))
      this.waiting.push({ asked, resolve, reject })
      this.advance()
    })
  }

  has(isMeant: (asked: Asked) => boolean): boolean {
    return this.waiting.some(({ asked }) => isMeant(asked))
  }

  /** To be called whenever a session is free. */
  advance(): void {
    for (let first = this.waiting[0]; first; first = this.waiting[0]) {
      const turn = this.admit(first.asked)
      if (!turn) return
      this.waiting.shift()
      first.resolve(turn)
    }
  }

  refuse(error: Error, isMeant = (_asked: Asked) => true): void {
    const refused = this.waiting.filter(({ asked }) => isMeant(asked))
    this.waiting = this.waiting.filter((waiter) => !refused.includes(waiter))
    for (const { reject } of refused) reject(error)
    this.advance()
  }
}
