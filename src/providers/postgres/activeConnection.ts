import type { Pool } from 'pg'
import type { HeldSessions } from '@/providers/common/heldSessions'
import type { OpenConnection } from '@/providers/dataSourceProvider'
import type { ServerSession } from './serverSession'

export interface ActivePostgresConnection extends OpenConnection {
  /** For what the user runs: the next run goes on in the session of the last one, with its settings. */
  pool: Pool
  catalogPool: Pool
  /** The server process that works on each running query. */
  activePids: Map<string, number>
  heldSessions: HeldSessions<ServerSession>
  /** Tells the server to stop what the process is doing; answers whether it was told. */
  cancelStatement(pid: number): Promise<boolean>
  /** Waits for what still runs, as long as the server answers. */
  close(): Promise<void>
}
