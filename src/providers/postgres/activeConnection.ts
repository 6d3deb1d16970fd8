import type { Pool } from 'pg'
import type { ServerQueries } from '@/providers/common/serverQueries'
import type { SessionSlots } from '@/providers/common/sessionSlots'
import type { UserSession } from '@/providers/common/userSession'
import type { OpenConnection } from '@/providers/dataSourceProvider'
import type { ServerSession } from './serverSession'

export interface ActivePostgresConnection extends OpenConnection {
  /** Holds the user's session, and as many others as there are slots. */
  pool: Pool
  catalogPool: Pool
  userSession: UserSession<ServerSession>
  slots: SessionSlots
  running: ServerQueries
  /** Tells the server to stop what the process is doing; returns whether the server was told. */
  cancelStatement(pid: number): Promise<boolean>
  /** Waits for what still runs, as long as the server answers. */
  close(): Promise<void>
}
