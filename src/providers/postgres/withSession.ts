import type { QueryOutput } from '@/providers/common/answerQuery'
import type { UserRun } from '@/providers/common/userSession'
import type { ReadRequest } from '@/shared/data/queryRequest'
import type { ActivePostgresConnection } from './activeConnection'
import { ServerSession } from './serverSession'

/** Answers whether the session can be used on. What is still at work in a lost one is told to stop. */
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
  use: (session: ServerSession) => Promise<T>,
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
    const keep = session && (await isUsable(session, connection)) ? session : undefined
    if (!keep) session?.client.release(true)
    turn.end({ keep, wasRolledBack: !keep || keep.wasRolledBack })
  }
}

/** Lends a session that must be left as it was. */
const withPooledSession = async <T>(
  connection: ActivePostgresConnection,
  use: (session: ServerSession) => Promise<T>,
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
  { queryId, sql, isRerun }: ReadRequest,
  use: (session: ServerSession) => Promise<QueryOutput>,
): Promise<QueryOutput> => {
  const { userSession, running } = connection
  for (;;) {
    let mustGiveWay = false
    const isOwnText = userSession.texts.needsSession(sql, isRerun)
    const read = async (session: ServerSession): Promise<QueryOutput | undefined> => {
      const end = await session.beginReading(isOwnText)
      try {
        return mustGiveWay ? undefined : await use(session)
      } finally {
        await end()
      }
    }
    const giveWay = () => {
      mustGiveWay = true
      if (queryId) void running.cancel(queryId)
    }
    const isGuest = isOwnText || userSession.idle?.hasUncommittedChanges
    const output = await (isGuest
      ? withUserSession(connection, read, {
          queryId,
          sql,
          isReader: true,
          giveWay: isOwnText ? undefined : giveWay,
        })
      : withPooledSession(connection, read, queryId))
    if (output && !(mustGiveWay && output.error !== undefined)) return output
  }
}
