import { writePlainStatements } from '@/providers/common/plainStatements'
import { SessionSlots } from '@/providers/common/sessionSlots'
import { joinOwn, requireUnchanged, type SessionSource } from '@/providers/common/userSession'
import { refuseOpenTransaction } from '@/providers/rowEdits/refuseOpenTransaction'
import { isReadOnlySelectSql } from '@/providers/safety/isReadOnlySelectSql'
import type { ReadRequest } from '@/shared/data/queryRequest'
import { isRecord } from '@/shared/isRecord'
import type { ActiveSqlServerConnection } from './activeConnection'
import type { ServerPool } from './client/serverPool'
import type { ServerSession } from './client/serverSession'
import { POOL_SIZE } from './openPool'

type Use<T> = (session: ServerSession) => Promise<T>

/** The names of temporary tables begin with a sign that others may only contain. */
const namesTemporaryTable = (sql: string): boolean => {
  const withoutOthers = writePlainStatements(sql, 'tsql').replace(/\[(?!#)[^\]]*\]|"(?!#)[^"]*"/g, ' ')
  return /(?<![\w$@#])#+\w/.test(withoutOthers)
}

/** What only the user's session has for a text. */
export const describeOwn = ({ place }: ServerSession, sql: string): string | undefined =>
  joinOwn(place, namesTemporaryTable(sql) && 'temporary tables')

export const lendFrom = (pool: ServerPool): SessionSource<ServerSession> => ({
  slots: new SessionSlots(POOL_SIZE - 1),
  open: () => pool.acquire(),
  isAlive: (session) => session.isAlive(),
  takeBack: async (session) => {
    // A cancelled statement may take its time to end.
    await session.idle
    return !session.isLost && pool.isOpen
  },
  // The pool resets it before its next use.
  release: (session) => session.release(),
})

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
  { userSession }: ActiveSqlServerConnection,
  use: Use<T>,
  { sql = '', rerunOf }: Partial<ReadRequest> = {},
  signal?: AbortSignal,
): Promise<T> => {
  const ownSession = rerunOf?.ownSession
  if (ownSession) {
    const readThere: Use<T> = async (session) => {
      requireUnchanged({ own: describeOwn(session, sql) }, ownSession)
      // An error in the read could end the user's transaction.
      refuseOpenTransaction(session.isInTransaction)
      return readIn(session, use, sql)
    }
    return userSession.lend(readThere, { signal, sql, isReader: true })
  }
  const readBesideUser: Use<T> = async (session) => {
    if (userSession.isInTransaction) await session.send(`SET LOCK_TIMEOUT ${LOCK_TIMEOUT_MS}`)
    return readIn(session, use, sql)
  }
  return userSession.lendOther(readBesideUser, signal)
}
