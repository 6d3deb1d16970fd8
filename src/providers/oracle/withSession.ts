import { requireUnchanged, type UserRun } from '@/providers/common/userSession'
import type { ReadRequest } from '@/shared/data/queryRequest'
import type { ActiveOracleConnection } from './activeConnection'
import type { ServerSession } from './client/serverSession'

type Use<T> = (session: ServerSession) => Promise<T>

/** Lends the user's session to one run or one edit. Rejects when none can be had. */
export const withUserSession = async <T>(
  connection: ActiveOracleConnection,
  use: Use<T>,
  run: UserRun = {},
): Promise<T> => {
  const { userSession, pool } = connection
  const turn = await userSession.takeTurn(run)
  if (turn.isAside) return withPooledSession(connection, use, run.signal)

  let { session } = turn
  try {
    if (session && !(await session.isAlive())) {
      userSession.requireNothingLost(session)
      await session.close()
      session = undefined
    }
    session ??= await pool.acquire()
    return await use(session)
  } finally {
    const keep = session?.isLost || connection.isClosing ? undefined : session
    if (!keep) await session?.close()
    turn.end({ keep })
  }
}

/** Lends a session that must be left as it was. */
export const withPooledSession = <T>(
  { slots, pool }: ActiveOracleConnection,
  use: Use<T>,
  signal?: AbortSignal,
): Promise<T> =>
  slots.use(async () => {
    const session = await pool.acquire()
    try {
      return await use(session)
    } finally {
      await session.close()
    }
  }, signal)

/** Lends a session in which nothing can be changed, and which doesn't wait for what the user runs. */
export const withReader = async <T>(
  connection: ActiveOracleConnection,
  use: Use<T>,
  { sql, rerunOf }: ReadRequest,
  signal: AbortSignal,
): Promise<T> => {
  const read: Use<T> = async (session) => {
    await session.execute('SET TRANSACTION READ ONLY')
    try {
      return await use(session)
    } finally {
      await session.rollback().catch(() => {})
    }
  }
  const ownSession = rerunOf?.ownSession
  if (!ownSession) return withPooledSession(connection, read, signal)
  const readThere: Use<T> = async (session) => {
    requireUnchanged(session, ownSession)
    return read(session)
  }
  return withUserSession(connection, readThere, { signal, sql, isReader: true })
}
