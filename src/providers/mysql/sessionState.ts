import type { PoolConnection, ResultSetHeader, RowDataPacket } from 'mysql2'
import type { Pool } from 'mysql2/promise'
import { SILENCE_MS } from '@/providers/common/answersInTime'
import type { SessionState } from './activeConnection'

/** Bit of the state that the server tells with its answers. */
const IN_TRANSACTION = 1

export const leavesTransaction = ({ serverStatus }: ResultSetHeader): boolean =>
  (serverStatus & IN_TRANSACTION) !== 0

/** The second statement is there for its answer, which has no rows and so tells of a transaction. */
const ASK = 'SELECT @@sql_mode AS sqlMode; DO 0'

export const readState = async (client: PoolConnection): Promise<SessionState> => {
  const [[rows, answer]] = await client
    .promise()
    .query<[RowDataPacket[], ResultSetHeader]>({ sql: ASK, timeout: SILENCE_MS })
  return { isInTransaction: leavesTransaction(answer), sqlMode: String(rows[0]?.sqlMode) }
}

/** How the server begins a session. */
export const readServerMode = async (pool: Pool): Promise<Pick<SessionState, 'sqlMode'>> => {
  const [rows] = await pool.query<RowDataPacket[]>('SELECT @@sql_mode AS sqlMode')
  return { sqlMode: String(rows[0]?.sqlMode) }
}
