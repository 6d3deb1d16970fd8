import type { PoolConnection, ResultSetHeader } from 'mysql2'
import type { Pool } from 'mysql2/promise'
import type { SessionWish, TurnOutcome } from '@/providers/common/heldSessions'
import type { ActiveMysqlConnection, HeldSession } from './activeConnection'
import { READ_TEXTS_AS_WRITTEN } from './sqlMode'

/** Bits of the state that the server tells with its answers. */
const IN_TRANSACTION = 1
const AUTOCOMMIT = 2

/** Not the pool's own connection of promises, which gives all rows of a result at once. */
const getClient = ({ pool }: Pool): Promise<PoolConnection> =>
  new Promise((resolve, reject) => {
    pool.getConnection((error, client) => (error ? reject(error) : resolve(client)))
  })

/** Lends one session of the server to one run or one edit. Rejects when none can be had. */
export const withSession = async <T>(
  connection: ActiveMysqlConnection,
  use: (session: HeldSession) => Promise<T>,
  wish: SessionWish = {},
): Promise<T> => {
  const turn = await connection.heldSessions.takeTurn(wish)
  let session = turn.held
  try {
    session ??= { client: await getClient(connection.pool), isInTransaction: false }
    return await use(session)
  } finally {
    turn.end(session ? await giveBack(session) : { wasRolledBack: true })
  }
}

const giveBack = async ({ client, wasRolledBack }: HeldSession): Promise<TurnOutcome<HeldSession>> => {
  try {
    // The user may have changed the mode; the answer also tells what has become of a transaction.
    const [{ serverStatus }] = await client.promise().query<ResultSetHeader>(READ_TEXTS_AS_WRITTEN)
    const isInTransaction = (serverStatus & IN_TRANSACTION) !== 0
    if (isInTransaction || !(serverStatus & AUTOCOMMIT))
      return { keep: { client, isInTransaction }, wasRolledBack }
    client.release()
    return { wasRolledBack }
  } catch {
    client.destroy()
    return { wasRolledBack: true }
  }
}
