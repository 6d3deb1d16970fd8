import type { ClientBase, Pool } from 'pg'
import type { ServerConnection } from '@/providers/common/serverProvider'
import type { ServerSession } from './serverSession'

export interface ActivePostgresConnection extends ServerConnection<ServerSession> {
  /** Holds the user's session, and as many others as there are slots. */
  pool: Pool
  catalogPool: Pool
  /** Has the server stop what the client's session does. */
  cancelStatement(client: ClientBase): Promise<void>
}
