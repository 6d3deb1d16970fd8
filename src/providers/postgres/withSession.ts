import type { Pool } from 'pg'
import type { QueryOutput } from '@/providers/common/answerQuery'
import { readAsGuest } from '@/providers/common/readAsGuest'
import { requireUnchanged, type UserRun } from '@/providers/common/userSession'
import type { ReadRequest } from '@/shared/data/queryRequest'
import type { ActivePostgresConnection } from './activeConnection'
import { ServerSession } from './serverSession'

type Use<T> = (session: ServerSession) => Promise<T>

/** Returns whether the session can still be used. If it's lost, its running statement is stopped. */
const isUsable = (
  { isLost, client }: ServerSession,
  { pool, cancelStatement }: ActivePostgresConnection,
): boolean => {
  if (isLost && !pool.ending) void cancelStatement(client)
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
  if (turn.isAside) return withPooledSession(connection, use, run.signal)

  let { session } = turn
  try {
    if (session && !(await session.catchUp())) {
      userSession.requireNothingLost(session)
      session.client.release(true)
      session = undefined
    }
    if (!session) {
      session = await openSession(pool)
      await session.learnStart()
    }
    session.wasRolledBack = false
    return await use(session)
  } finally {
    if (!run.isReader) session?.noteChanges()
    const keep = session && isUsable(session, connection) ? session : undefined
    if (!keep) session?.client.release(true)
    turn.end({ keep, wasRolledBack: !keep || keep.wasRolledBack })
  }
}

/** A session that has been idle may have died meanwhile, and is replaced. */
const openSession = async (pool: Pool): Promise<ServerSession> => {
  for (;;) {
    const isNew = pool.idleCount === 0
    const session = new ServerSession(await pool.connect())
    if (isNew || (await session.catchUp())) return session
    session.client.release(true)
  }
}

/** Lends a session that must be left as it was. */
const withPooledSession = <T>(
  connection: ActivePostgresConnection,
  use: Use<T>,
  signal?: AbortSignal,
): Promise<T> =>
  connection.slots.use(async () => {
    const session = await openSession(connection.pool)
    try {
      return await use(session)
    } finally {
      session.client.release(!isUsable(session, connection) || session.isInTransaction)
    }
  }, signal)

/** Lends a session in which nothing can be changed, and which doesn't wait for what the user runs. */
export const withReader = async (
  connection: ActivePostgresConnection,
  { sql, rerunOf }: ReadRequest,
  signal: AbortSignal,
  use: Use<QueryOutput>,
): Promise<QueryOutput> => {
  const { userSession } = connection
  const ownSession = rerunOf?.ownSession
  if (ownSession) {
    const readThere: Use<QueryOutput> = async (session) => {
      requireUnchanged(session, ownSession)
      return session.readOnly(() => use(session), { isUsersText: true })
    }
    return withUserSession(connection, readThere, { signal, sql, isReader: true })
  }
  while (userSession.atRest?.hasUncommittedChanges) {
    const output = await readAsGuest(connection.cancelStatement, (guest, unlessWanted) =>
      withUserSession(
        connection,
        (session) => session.readOnly(() => unlessWanted(session.client, () => use(session))),
        { ...guest, signal, sql },
      ),
    )
    if (output) return output
  }
  return withPooledSession(connection, (session) => session.readOnly(() => use(session)), signal)
}
