import { writePlainStatements } from '@/providers/common/plainStatements'
import { requireUnchanged, type UserRun } from '@/providers/common/userSession'
import { refuseOpenTransaction } from '@/providers/rowEdits/refuseOpenTransaction'
import { isReadOnlySelectSql } from '@/providers/safety/isReadOnlySelectSql'
import type { ReadRequest } from '@/shared/data/queryRequest'
import { isRecord } from '@/shared/isRecord'
import type { ActiveSqlServerConnection } from './activeConnection'
import type { ServerSession } from './client/serverSession'

type Use<T> = (session: ServerSession) => Promise<T>

/** The names of temporary tables begin with a sign that others may only contain. */
const namesTemporaryTable = (sql: string): boolean => {
  const withoutOthers = writePlainStatements(sql, 'tsql').replace(/\[(?!#)[^\]]*\]|"(?!#)[^"]*"/g, ' ')
  return /(?<![\w$@#])#+\w/.test(withoutOthers)
}

/** What only the user's session has for a text. */
export const describeOwn = ({ own }: ServerSession, sql: string): string | undefined => {
  const tables = namesTemporaryTable(sql) ? 'temporary tables' : undefined
  return [own, tables].filter(Boolean).join(' and ') || undefined
}

/** Lends the user's session to one run or one edit. Rejects when none can be had. */
export const withUserSession = async <T>(
  connection: ActiveSqlServerConnection,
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

/** Lends a session that is reset before its next use. */
const withPooledSession = <T>(
  { slots, pool }: ActiveSqlServerConnection,
  use: Use<T>,
  signal?: AbortSignal,
): Promise<T> =>
  slots.use(async () => {
    const session = await pool.acquire()
    try {
      return await use(session)
    } finally {
      await session.idle
      session.release()
    }
  }, signal)

const hasNumber = (error: unknown, number: number): boolean => isRecord(error) && error.number === number

/** A memory-optimized table refuses a transaction, unless the statement asks for its kind of isolation. */
export const needsNoTransaction = (error: unknown): boolean => hasNumber(error, 41_368)

export const isLockTimeout = (error: unknown): boolean => hasNumber(error, 1222)

/**
 * The server has no read-only transactions, so any changes of a read are rolled back. Only a text that can't change
 * anything is also run without one.
 */
const readIn = async <T>(session: ServerSession, use: Use<T>, sql: string): Promise<T> => {
  await session.send('BEGIN TRANSACTION')
  try {
    return await use(session)
  } catch (error) {
    if (!needsNoTransaction(error) || !isReadOnlySelectSql(sql, 'tsql').ok) throw error
  } finally {
    await session.idle
    if (session.isInTransaction) await session.send('ROLLBACK TRANSACTION').catch(() => {})
  }
  return use(session)
}

/** The user's transaction may hold the rows for as long as it is open. */
const LOCK_TIMEOUT_MS = 5000

/**
 * Lends a session in which nothing can be changed, and which sees only what is committed. An error in the user's own
 * session could end the transaction there, so nothing is read in it.
 */
export const withReader = async <T>(
  connection: ActiveSqlServerConnection,
  use: Use<T>,
  { sql = '', rerunOf }: Partial<ReadRequest> = {},
  signal?: AbortSignal,
): Promise<T> => {
  const { userSession } = connection
  const ownSession = rerunOf?.ownSession
  if (ownSession) {
    const readThere: Use<T> = async (session) => {
      requireUnchanged({ own: describeOwn(session, sql) }, ownSession)
      // An error in the read could end the user's transaction.
      refuseOpenTransaction(session.isInTransaction)
      return readIn(session, use, sql)
    }
    return withUserSession(connection, readThere, { signal, sql, isReader: true })
  }
  const readBesideUser: Use<T> = async (session) => {
    if (userSession.isInTransaction) await session.send(`SET LOCK_TIMEOUT ${LOCK_TIMEOUT_MS}`)
    return readIn(session, use, sql)
  }
  return withPooledSession(connection, readBesideUser, signal)
}
