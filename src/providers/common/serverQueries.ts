/** Tells the server to stop what a session does; returns whether the server was told. */
type Tell = () => Promise<boolean>

/** The queries that a server is at work on, by their ids. */
export class ServerQueries {
  private readonly stops = new Map<string, Tell>()

  get size(): number {
    return this.stops.size
  }

  /** Returns whether the server was told to stop the query. */
  async cancel(queryId: string): Promise<boolean> {
    return (await this.stops.get(queryId)?.()) ?? false
  }

  /** Waits until the server was told to stop all of them. */
  async cancelAll(): Promise<void> {
    await Promise.all(Array.from(this.stops.values(), (stop) => stop()))
  }

  /** Lets `cancel` stop the work. Waits for a late stop, which would hit the session's next statement. */
  async run<T>(queryId: string, tell: Tell, work: (stop: Tell) => Promise<T>): Promise<T> {
    const pending: Promise<boolean>[] = []
    const stop = () => {
      const told = tell()
      pending.push(told)
      return told
    }
    this.stops.set(queryId, stop)
    try {
      return await work(stop)
    } finally {
      if (this.stops.get(queryId) === stop) this.stops.delete(queryId)
      await Promise.all(pending)
    }
  }
}
