import type { PoolConnection, ResultSetHeader } from 'mysql2'
import type { QueryOutput } from '@/providers/common/answerQuery'
import { SILENCE_MS } from '@/providers/common/answersInTime'
import type { UserRun } from '@/providers/common/userSession'
import type { ReadRequest } from '@/shared/data/queryRequest'
import type { ActiveMysqlConnection, ServerSession } from './activeConnection'
import { getClient, isAlive } from './liveClients'
import { READ_TEXTS_AS_WRITTEN } from './sqlMode'

/** Bit of the state that the server tells with its answers. */
const IN_TRANSACTION = 1

export const leavesTransaction = ({ serverStatus }: ResultSetHeader): boolean =>
  (serverStatus & IN_TRANSACTION) !== 0

/** Resets the SQL mode that the user may have set, and returns whether a transaction is open. */
export const readState = async (client: PoolConnection): Promise<boolean> => {
  const [answer] = await client
    .promise()
    .query<ResultSetHeader>({ sql: READ_TEXTS_AS_WRITTEN, timeout: SILENCE_MS })
  return leavesTransaction(answer)
}

/** Lends the user's session to one run or one edit. Rejects when none can be had. */
export const withUserSession = async <T>(
  { userSession, pool }: ActiveMysqlConnection,
  use: (session: ServerSession) => Promise<T>,
  run: UserRun = {},
): Promise<T> => {
  const turn = await userSession.takeTurn(run)
  let { session } = turn
  try {
    if (session && !(await isAlive(session.client))) {
      userSession.requireNothingLost(session)
      session.client.destroy()
      session = undefined
    }
    session ??= { client: await getClient(pool), isInTransaction: false }
    session.wasRolledBack = false
    return await use(session)
  } finally {
    const isUsable = session !== undefined && (await takeBack(session))
    if (turn.isAside && isUsable) session?.client.release()
    else if (!isUsable) session?.client.destroy()
    turn.end({ keep: isUsable ? session : undefined, wasRolledBack: !isUsable || session?.wasRolledBack })
  }
}

/** Returns whether the session can still be used. */
const takeBack = async (session: ServerSession): Promise<boolean> => {
  try {
    session.isInTransaction = await readState(session.client)
    return true
  } catch {
    return false
  }
}

/** Set before a read in the user's transaction, which can't be made read-only any more. */
const SAVEPOINT = 'program_reads'

const readIn = async (
  session: ServerSession,
  use: (session: ServerSession) => Promise<QueryOutput>,
): Promise<QueryOutput> => {
  const [begin, end] = session.isInTransaction
    ? [`SAVEPOINT ${SAVEPOINT}`, `ROLLBACK TO ${SAVEPOINT}`]
    : ['START TRANSACTION READ ONLY', 'ROLLBACK']
  await session.client.promise().query(begin)
  try {
    return await use(session)
  } finally {
    await session.client
      .promise()
      .query(end)
      .catch(() => {})
  }
}

/** Lends a session in which nothing can be changed, and which doesn't wait for what the user runs. */
export const withReader = async (
  connection: ActiveMysqlConnection,
  { sql, isRerun }: ReadRequest,
  signal: AbortSignal,
  use: (session: ServerSession) => Promise<QueryOutput>,
): Promise<QueryOutput> => {
  const { userSession, slots, readPool } = connection
  if (userSession.texts.needsSession(sql, isRerun)) {
    return withUserSession(connection, (session) => readIn(session, use), { signal, sql, isReader: true })
  }
  const slot = await slots.take(signal)
  try {
    const client = await getClient(readPool)
    try {
      // So the program sees what the user has not committed yet.
      if (userSession.isInTransaction) {
        await client.promise().query('SET TRANSACTION ISOLATION LEVEL READ UNCOMMITTED')
      }
      return await readIn({ client, isInTransaction: false }, use)
    } finally {
      client.release()
    }
  } finally {
    slot.free()
  }
}
