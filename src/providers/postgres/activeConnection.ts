import type { Pool, PoolClient } from 'pg'
import type { OpenConnection } from '@/providers/dataSourceProvider'

export interface PostgresActiveConnection extends OpenConnection {
  pool: Pool
  /** The server process that works on each running query. */
  activePids: Map<string, number>
  /** Sessions in which the user has begun a transaction; whatever runs next goes on in the last one. */
  openTransactions: PoolClient[]
  /** Waits for what still runs. */
  close(): Promise<void>
}
