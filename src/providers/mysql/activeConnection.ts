import type { PoolConnection } from 'mysql2'
import type { Pool } from 'mysql2/promise'
import type { ServerConnection } from '@/providers/common/serverProvider'
import type { SessionSlots } from '@/providers/common/sessionSlots'
import type { ServerSession } from './serverSession'

export interface ActiveMysqlConnection extends ServerConnection<ServerSession> {
  /** Holds the user's session, and those of edits and queries beside it. */
  pool: Pool
  /** For the program's own reads. Here the server takes one statement at a time. */
  readPool: Pool
  catalogPool: Pool
  /** Always has a session open, for what can't wait. */
  cancelPool: Pool
  /** The sessions of `readPool`. */
  slots: SessionSlots
  /** Has the server stop what the session does. If that can't be reached, the session is lost. */
  cancelStatement(client: PoolConnection): Promise<void>
}
