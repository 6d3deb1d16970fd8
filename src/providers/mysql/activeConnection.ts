import type { PoolConnection } from 'mysql2'
import type { Pool } from 'mysql2/promise'
import type { RunningQueries } from '@/providers/common/runningQueries'
import type { SessionSlots } from '@/providers/common/sessionSlots'
import type { UserSession } from '@/providers/common/userSession'
import type { OpenConnection } from '@/providers/dataSourceProvider'
import type { SchemaCatalog } from '@/shared/data/schemaCatalog'
import type { ServerSession } from './serverSession'

export interface ActiveMysqlConnection extends OpenConnection {
  /** Holds the user's session, and those of edits and queries beside it. */
  pool: Pool
  /** For the program's own reads. Here the server takes one statement at a time. */
  readPool: Pool
  catalogPool: Pool
  /** Always has a session open, for what can't wait. */
  cancelPool: Pool
  userSession: UserSession<ServerSession>
  /** The sessions of `readPool`. */
  slots: SessionSlots
  queries: RunningQueries
  lastCatalog?: SchemaCatalog
  /** Has the server stop what the session does. If that can't be reached, the session is lost. */
  cancelStatement(client: PoolConnection): Promise<void>
  /** Waits for what still runs, as long as the server answers. */
  close(): Promise<void>
}
