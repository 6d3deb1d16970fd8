import type { OpenConnection } from '@/providers/dataSourceProvider'
import type { RunningQueries } from './runningQueries'

/** What providers of all kinds do alike with their open connections. */
export abstract class OpenConnections<
  Connection extends OpenConnection & { queries: Pick<RunningQueries, 'cancel'> },
> {
  readonly connections = new Map<string, Connection>()
  /** The kind as the user knows it. */
  protected abstract readonly label: string

  getActive(connectionId: string): Connection {
    const connection = this.connections.get(connectionId)
    if (!connection) throw new Error(`${this.label} connection "${connectionId}" is not connected.`)
    return connection
  }

  async cancelQuery(connectionId: string, queryId: string): Promise<boolean> {
    return this.connections.get(connectionId)?.queries.cancel(queryId) ?? false
  }
}
