export const CONNECTION_CLOSED = 'The connection was closed.'

/** For a connection that does one thing at a time: each work starts when those before it have ended. */
export class Turns {
  private last: Promise<unknown> = Promise.resolve()
  isClosed = false

  /** A work that is cancelled while it waits is refused at once, with the signal's reason. */
  take<T>(work: () => T | Promise<T>, signal?: AbortSignal): Promise<T> {
    return new Promise((resolve, reject) => {
      const refuse = () => reject(signal?.reason)
      if (signal?.aborted) return refuse()
      signal?.addEventListener('abort', refuse)
      const begin = (): T | Promise<T> => {
        signal?.removeEventListener('abort', refuse)
        signal?.throwIfAborted()
        if (this.isClosed) throw new Error(CONNECTION_CLOSED)
        return work()
      }
      this.last = this.last.then(begin).then(resolve, reject)
    })
  }

  /** Refuses what waits, and waits for what runs. */
  async close(): Promise<void> {
    this.isClosed = true
    await this.last
  }
}
