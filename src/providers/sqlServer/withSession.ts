import type { UserRun } from '@/providers/common/userSession'
import { refuseOpenTransaction } from '@/providers/rowEdits/refuseOpenTransaction'
import type { ReadRequest } from '@/shared/data/queryRequest'
import type { ActiveSqlServerConnection } from './activeConnection'
import type { ServerSession } from './client/serverSession'

type Use<T> = (session: ServerSession) => Promise<T>

/** Lends the user's session to one run or one edit. Rejects when none can be had. */
export const withUserSession = async <T>(
  connection: ActiveSqlServerConnection,
  use: Use<T>,
  run: UserRun = {},
): Promise<T> => {
  const { userSession, pool } = connection
  const turn = await userSession.takeTurn(run)
  if (turn.isAside) return withPooledSession(connection, use, run.queryId)

  let { session } = turn
  try {
    if (session?.isLost) {
      userSession.requireNothingLost(session)
      session.release()
      session = undefined
    }
    session ??= await pool.acquire()
    return await use(session)
  } finally {
    // A cancelled statement may take its time to end.
    await session?.idle
    const keep = session?.isLost || !pool.isOpen ? undefined : session
    if (!keep) session?.release()
    turn.end({ keep, wasRolledBack: !keep })
  }
}

/** Lends a session that begins anew with its next use. */
const withPooledSession = async <T>(
  { slots, pool }: ActiveSqlServerConnection,
  use: Use<T>,
  queryId?: string,
): Promise<T> => {
  const slot = await slots.take(queryId)
  try {
    const session = await pool.acquire()
    try {
      return await use(session)
    } finally {
      await session.idle
      session.release()
    }
  } finally {
    slot.free()
  }
}

/** The server can't make a transaction read-only: whatever a read has changed is undone. */
const readIn = async <T>(session: ServerSession, use: Use<T>): Promise<T> => {
  await session.send('BEGIN TRANSACTION')
  try {
    return await use(session)
  } finally {
    await session.idle
    if (session.isInTransaction) await session.send('ROLLBACK TRANSACTION').catch(() => {})
  }
}

/** What only a change of the schema can keep a reader from. */
const LOCK_TIMEOUT_MS = 5000

/**
 * Lends a session in which nothing can be changed, and which doesn't wait for what the user runs. Behind the locks of
 * the user's own transaction it would wait for ever, so it reads what isn't committed yet.
 */
export const withReader = async <T>(
  connection: ActiveSqlServerConnection,
  use: Use<T>,
  { queryId, sql = '', isRerun }: Partial<ReadRequest> = {},
): Promise<T> => {
  const { userSession } = connection
  if (userSession.texts.needsSession(sql, isRerun)) {
    const readThere: Use<T> = (session) => {
      // An error could end it.
      refuseOpenTransaction(session.isInTransaction)
      return readIn(session, use)
    }
    return withUserSession(connection, readThere, { queryId, sql, isReader: true })
  }
  const readBesideUser: Use<T> = async (session) => {
    if (!userSession.isInTransaction) return readIn(session, use)
    await session.send(
      `SET LOCK_TIMEOUT ${LOCK_TIMEOUT_MS}; SET TRANSACTION ISOLATION LEVEL READ UNCOMMITTED`,
    )
    try {
      return await readIn(session, use)
    } finally {
      // Older servers leave it to the session's next use.
      await session.send('SET TRANSACTION ISOLATION LEVEL READ COMMITTED').catch(() => {})
    }
  }
  return withPooledSession(connection, readBesideUser, queryId)
}
