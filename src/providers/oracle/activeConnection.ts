import type { RunningQueries } from '@/providers/common/runningQueries'
import type { UserSession } from '@/providers/common/userSession'
import type { OpenConnection } from '@/providers/dataSourceProvider'
import type { SchemaCatalog } from '@/shared/data/schemaCatalog'
import type { ServerPool } from './client/serverPool'
import type { ServerSession } from './client/serverSession'

export interface ActiveOracleConnection extends OpenConnection {
  pool: ServerPool
  userSession: UserSession<ServerSession>
  queries: RunningQueries
  lastCatalog?: SchemaCatalog
  /** Waits a moment for running statements to end. */
  close(): Promise<void>
}
