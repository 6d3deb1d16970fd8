import type { SessionSlots } from '@/providers/common/sessionSlots'
import type { UserSession } from '@/providers/common/userSession'
import type { OpenConnection } from '@/providers/dataSourceProvider'
import type { SchemaCatalog } from '@/shared/data/schemaCatalog'
import type { ServerPool } from './client/serverPool'
import type { ServerSession } from './client/serverSession'
import type { ScriptRun } from './scriptRun'

export interface ActiveSqlServerConnection extends OpenConnection {
  pool: ServerPool
  /** By query id. */
  activeRequests: Map<string, ScriptRun>
  userSession: UserSession<ServerSession>
  /** The pool's sessions, without the user's. */
  slots: SessionSlots
  lastCatalog?: SchemaCatalog
  /** Stops running statements and waits for their end. */
  close(): Promise<void>
}
