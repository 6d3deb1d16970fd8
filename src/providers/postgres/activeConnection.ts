import type { ClientBase, Pool } from 'pg'
import type { RunningQueries } from '@/providers/common/runningQueries'
import type { UserSession } from '@/providers/common/userSession'
import type { OpenConnection } from '@/providers/dataSourceProvider'
import type { ServerSession } from './serverSession'

export interface ActivePostgresConnection extends OpenConnection {
  /** Holds the user's session, and as many others as there are slots. */
  pool: Pool
  catalogPool: Pool
  userSession: UserSession<ServerSession>
  queries: RunningQueries
  /** Has the server stop what the client's session does. */
  cancelStatement(client: ClientBase): Promise<void>
  /** Waits for what still runs, as long as the server answers. */
  close(): Promise<void>
}
