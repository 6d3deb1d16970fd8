import type { PoolConnection, ResultSetHeader, RowDataPacket } from 'mysql2'
import type { Pool } from 'mysql2/promise'
import { SILENCE_MS } from '@/providers/common/answersInTime'
import { writePlainStatements } from '@/providers/common/plainStatements'
import type { ServerSession, SessionState } from './activeConnection'

// The client's types leave this out.
declare module 'mysql2' {
  interface PoolConnection {
    /** As the last answer told it. */
    readonly serverStatus: number
  }
}

/** Bits of the state that the server tells with its answers. */
const IN_TRANSACTION = 1
const AUTOCOMMIT = 2

export const isInTransaction = ({ serverStatus }: PoolConnection): boolean =>
  (serverStatus & IN_TRANSACTION) !== 0

export const commitsEach = ({ serverStatus }: PoolConnection): boolean => (serverStatus & AUTOCOMMIT) !== 0

/** The last statement is there for its answer: it changes nothing, and not every server would tell if it did. */
const ASK = `SELECT @@sql_mode AS sqlMode, DATABASE() AS name;
  SHOW SESSION STATUS LIKE 'Com_create_temporary_table'; SET SESSION sql_mode = @@sql_mode`

export const readState = async (client: PoolConnection): Promise<SessionState> => {
  // One answer for each statement, which the client's types don't foresee.
  const [[settings, created, done]] = await client
    .promise()
    .query<RowDataPacket[]>({ sql: ASK, timeout: SILENCE_MS })
  return {
    isInTransaction: isInTransaction(client),
    sqlMode: String(settings?.[0].sqlMode),
    database: String(settings?.[0].name ?? ''),
    hasOwnTables: created?.[0] && Number(created[0].Value) > 0,
    tellsChanges: Boolean(done?.stateChanges),
  }
}

/** How the server begins a session. */
export const readServerMode = async (pool: Pool): Promise<Pick<SessionState, 'sqlMode'>> => {
  const [rows] = await pool.query<RowDataPacket[]>('SELECT @@sql_mode AS sqlMode')
  return { sqlMode: String(rows[0]?.sqlMode) }
}

/**
 * Whether a statement made temporary tables or variables. Settings and the database are told by name, and these only as
 * some change.
 */
export const makesOwnThings = ({ stateChanges }: ResultSetHeader): boolean =>
  Boolean(stateChanges?.trackStateChange) &&
  !stateChanges?.schema &&
  Object.keys(stateChanges?.systemVariables ?? {}).length === 0

export const describePlace = ({ database, firstDatabase }: ServerSession): string | undefined =>
  database === firstDatabase ? undefined : `the database ${database}`

/** MariaDB doesn't tell of temporary tables made from a query, and of variables that SET doesn't set. */
const UNTOLD = /\bTEMPORARY\b|\bINTO @|:=|\bCALL\b[^;]*@/

export const mayMakeOwnThings = (sql: string): boolean =>
  /TEMPORARY|@/i.test(sql) && UNTOLD.test(writePlainStatements(sql, 'mysql'))

/** What only this session has and others read without. */
export const describeOwn = ({ place, hasOwnTables, hasOwnThings }: ServerSession): string | undefined =>
  [place, (hasOwnTables || hasOwnThings) && 'temporary tables or variables'].filter(Boolean).join(' and ') ||
  undefined
