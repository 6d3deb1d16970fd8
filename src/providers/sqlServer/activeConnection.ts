/*
 * Describes an open SQL Server connection, joining its pool, running statements and user session
 * so that one `close()` can end the work.
 */
import type { RunningQueries } from '@/providers/common/runningQueries'
import type { UserSession } from '@/providers/common/userSession'
import type { OpenConnection } from '@/providers/dataSourceProvider'
import type { SchemaCatalog } from '@/shared/data/schemaCatalog'
import type { ServerPool } from './client/serverPool'
import type { ServerSession } from './client/serverSession'

export interface ActiveSqlServerConnection extends OpenConnection {
  pool: ServerPool
  queries: RunningQueries
  userSession: UserSession<ServerSession>
  /**
   * Optional, so readers must cope with no catalog having been stored yet.
   */
  lastCatalog?: SchemaCatalog
  /** Stops running statements and waits for their end. */
  close(): Promise<void>
}
