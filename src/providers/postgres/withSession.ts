import type { QueryOutput } from '@/providers/common/answerQuery'
import { GaveWayError, type UserRun } from '@/providers/common/userSession'
import type { ReadRequest } from '@/shared/data/queryRequest'
import type { ActivePostgresConnection } from './activeConnection'
import { ServerSession } from './serverSession'

type Use<T> = (session: ServerSession) => Promise<T>

/** Returns whether the session can still be used. If it's lost, its running statement is stopped. */
const isUsable = async (
  { isLost, pid }: ServerSession,
  { pool, cancelStatement }: ActivePostgresConnection,
): Promise<boolean> => {
  if (isLost && pid && !pool.ending) await cancelStatement(pid)
  return !isLost && !pool.ending
}

/** Lends the user's session to one run or one edit. Rejects when none can be had. */
export const withUserSession = async <T>(
  connection: ActivePostgresConnection,
  use: Use<T>,
  run: UserRun = {},
): Promise<T> => {
  const { userSession, pool } = connection
  const turn = await userSession.takeTurn(run)
  if (turn.isAside) {
    const startAndUse = async (session: ServerSession) => {
      await session.start()
      return use(session)
    }
    return withPooledSession(connection, startAndUse, run.queryId)
  }

  let { session } = turn
  try {
    if (session && !(await session.resume())) {
      userSession.requireNothingLost(session)
      session.client.release(true)
      session = undefined
    }
    if (!session) {
      session = new ServerSession(await pool.connect())
      await session.start()
    }
    session.wasRolledBack = false
    return await use(session)
  } finally {
    if (!run.isReader) session?.noteChanges()
    const keep = session && (await isUsable(session, connection)) ? session : undefined
    if (!keep) session?.client.release(true)
    turn.end({ keep, wasRolledBack: !keep || keep.wasRolledBack })
  }
}

/** Lends a session that must be left as it was. */
const withPooledSession = async <T>(
  connection: ActivePostgresConnection,
  use: Use<T>,
  queryId?: string,
): Promise<T> => {
  const slot = await connection.slots.take(queryId)
  try {
    const session = new ServerSession(await connection.pool.connect())
    try {
      return await use(session)
    } finally {
      session.client.release(!(await isUsable(session, connection)) || session.isInTransaction)
    }
  } finally {
    slot.free()
  }
}

/** Lends a session in which nothing can be changed, and which doesn't wait for what the user runs. */
export const withReader = async (
  connection: ActivePostgresConnection,
  request: ReadRequest,
  use: Use<QueryOutput>,
): Promise<QueryOutput> => {
  const { userSession } = connection
  const { sql, isRerun, queryId } = request
  if (userSession.texts.needsSession(sql, isRerun)) {
    const readThere: Use<QueryOutput> = (session) =>
      session.readOnly(() => use(session), { isUsersText: true })
    return withUserSession(connection, readThere, { queryId, sql, isReader: true })
  }
  while (userSession.atRest?.hasUncommittedChanges) {
    const output = await readAsGuest(connection, request, use)
    if (output) return output
  }
  return withPooledSession(connection, (session) => session.readOnly(() => use(session)), queryId)
}

/** Reads in the user's transaction. Returns undefined if the user needed the session before the end. */
const readAsGuest = async (
  connection: ActivePostgresConnection,
  { sql, queryId = '' }: ReadRequest,
  use: Use<QueryOutput>,
): Promise<QueryOutput | undefined> => {
  let isUserWaiting = false
  const giveWay = () => {
    isUserWaiting = true
    void connection.running.cancel(queryId)
  }
  const read: Use<QueryOutput | undefined> = (session) =>
    session.readOnly(async () => (isUserWaiting ? undefined : use(session)))
  try {
    const output = await withUserSession(connection, read, { queryId, sql, isReader: true, giveWay })
    return isUserWaiting && output?.error !== undefined ? undefined : output
  } catch (error) {
    if (error instanceof GaveWayError) return undefined
    throw error
  }
}
