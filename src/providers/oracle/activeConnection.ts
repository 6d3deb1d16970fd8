import type { OpenConnection } from '@/providers/dataSourceProvider'
import type { SchemaCatalog } from '@/shared/data/schemaCatalog'
import type { ServerPool } from './client/serverPool'
import type { ServerSession } from './client/serverSession'

export interface ActiveOracleConnection extends OpenConnection {
  pool: ServerPool
  /** The session that works on each running query. */
  activeConns: Map<string, ServerSession>
  lastCatalog?: SchemaCatalog
  /** Gives what still runs a moment to end. */
  close(): Promise<void>
}
