import type { HeldSessions } from '@/providers/common/heldSessions'
import type { OpenConnection } from '@/providers/dataSourceProvider'
import type { SchemaCatalog } from '@/shared/data/schemaCatalog'
import type { ServerPool } from './client/serverPool'
import type { ServerSession } from './client/serverSession'
import type { ScriptRun } from './scriptRun'

export interface ActiveSqlServerConnection extends OpenConnection {
  pool: ServerPool
  /** By query id. */
  activeRequests: Map<string, ScriptRun>
  /** Sessions with the user's open transaction or temporary tables; whatever runs next goes on in the last one. */
  heldSessions: HeldSessions<ServerSession>
  lastCatalog?: SchemaCatalog
  /** Stops what still runs, and waits for that. */
  close(): Promise<void>
}
