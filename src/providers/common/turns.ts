export const CONNECTION_CLOSED = 'The connection was closed.'

/** For a connection that does one thing at a time: each work starts when those before it have ended. */
export class Turns {
  private last: Promise<unknown> = Promise.resolve()
  private readonly line: { last: Promise<unknown> }
  isClosed = false

  /** Connections that would be in each other's way wait in one line. */
  constructor(neighbour?: Turns) {
    this.line = neighbour?.line ?? { last: this.last }
  }

  take<T>(work: () => T | Promise<T>): Promise<T> {
    const turn = this.line.last.then(() => {
      if (this.isClosed) throw new Error(CONNECTION_CLOSED)
      return work()
    })
    this.last = turn.catch(() => {})
    this.line.last = this.last
    return turn
  }

  /** Refuses what waits, and waits for what runs. */
  async close(): Promise<void> {
    this.isClosed = true
    await this.last
  }
}
