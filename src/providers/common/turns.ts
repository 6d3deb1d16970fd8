export const CONNECTION_CLOSED = 'The connection was closed.'

/** For a connection that does one thing at a time: each work starts when those before it have ended. */
export class Turns {
  private last: Promise<unknown> = Promise.resolve()
  isClosed = false

  take<T>(work: () => T | Promise<T>): Promise<T> {
    const turn = this.last.then(() => {
      if (this.isClosed) throw new Error(CONNECTION_CLOSED)
      return work()
    })
    this.last = turn.catch(() => {})
    return turn
  }

  /** Refuses what waits, and waits for what runs. */
  async close(): Promise<void> {
    this.isClosed = true
    await this.last
  }
}
