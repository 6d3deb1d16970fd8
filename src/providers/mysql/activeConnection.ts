import type { PoolConnection } from 'mysql2'
import type { Pool } from 'mysql2/promise'
import type { RunningQueries } from '@/providers/common/runningQueries'
import type { SessionSlots } from '@/providers/common/sessionSlots'
import type { UserSession } from '@/providers/common/userSession'
import type { OpenConnection } from '@/providers/dataSourceProvider'
import type { SchemaCatalog } from '@/shared/data/schemaCatalog'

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

/** What the server tells about a session between two runs. */
export interface SessionState {
  isInTransaction: boolean
  /** Decides how the server reads quotes and backslashes. */
  sqlMode: string
  /** Empty where none is chosen. */
  database: string
  /** Absent where the server doesn't tell of temporary tables by themselves. */
  hasOwnTables?: boolean
  /** With its answers the server tells what a statement has changed here. */
  tellsChanges: boolean
}

export interface ServerSession extends SessionState {
  client: PoolConnection
  firstDatabase: string
  /** Temporary tables or variables, as the answers to the user's statements told. */
  hasOwnThings?: boolean
  /** The last run has left all but the transaction as it was. To ask would take the server's warnings from the user. */
  isAsBefore?: boolean
  /** What only this session has, as its results tell it. */
  own?: string
  place?: string
  /** When the last run without an open transaction began. */
  beganAt?: number
  /** Only this session can see these changes. */
  hasUncommittedChanges?: boolean
  /** Whether the server rolled back the transaction during the current run. */
  wasRolledBack?: boolean
}
