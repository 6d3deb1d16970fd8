import type { PoolConnection } from 'mysql2'
import type { Pool } from 'mysql2/promise'
import type { HeldSessions } from '@/providers/common/heldSessions'
import type { OpenConnection } from '@/providers/dataSourceProvider'
import type { SchemaCatalog } from '@/shared/data/schemaCatalog'

export interface ActiveMysqlConnection extends OpenConnection {
  /** For what the user runs: the next run goes on in the session of the last one, with its settings. */
  pool: Pool
  catalogPool: Pool
  /** The server's number of the session that works on each running query. */
  activeThreads: Map<string, number>
  heldSessions: HeldSessions<HeldSession>
  lastCatalog?: SchemaCatalog
  /** Tells the server to stop what the session is doing; answers whether it was told. */
  cancelStatement(threadId: number): Promise<boolean>
  /** Waits for what still runs, as long as the server answers. */
  close(): Promise<void>
}

export interface HeldSession {
  client: PoolConnection
  isInTransaction: boolean
  /** By the server, in the run that has the session. */
  wasRolledBack?: boolean
}
