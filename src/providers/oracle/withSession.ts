/*
 * Lends Oracle sessions from a pool and runs reads on them inside a read-only transaction. A read
 * normally goes to a session other than the user's; a rerun tied to the user's own session goes
 * back to that one.
 */
import { SessionSlots } from '@/providers/common/sessionSlots'
import { requireUnchanged, type SessionSource } from '@/providers/common/userSession'
import type { ReadRequest } from '@/shared/data/queryRequest'
import type { ActiveOracleConnection } from './activeConnection'
import { POOL_SIZE, type ServerPool } from './client/serverPool'
import type { ServerSession } from './client/serverSession'

type Use<T> = (session: ServerSession) => Promise<T>

export const lendFrom = (pool: ServerPool): SessionSource<ServerSession> => ({
  slots: new SessionSlots(POOL_SIZE - 1),
  open: () => pool.acquire(),
  isAlive: (session) => session.isAlive(),
  takeBack: async (session) => !session.isLost,
  release: (session) => session.close(),
})

/** Lends a session in which nothing can be changed, and which doesn't wait for what the user runs. */
export const withReader = async <T>(
  { userSession }: ActiveOracleConnection,
  use: Use<T>,
  { sql, rerunOf }: ReadRequest,
  signal: AbortSignal,
): Promise<T> => {
  const read: Use<T> = async (session) => {
    // Oracle accepts this only as the first statement of a transaction.
    await session.execute('SET TRANSACTION READ ONLY')
    try {
      return await use(session)
    } finally {
      // Without this the session would stay read-only for its next use. A failed rollback is
      // swallowed so that it can't hide the result or error of the read.
      await session.rollback().catch(() => {})
    }
  }
  const ownSession = rerunOf?.ownSession
  if (!ownSession) return userSession.lendOther(read, signal)
  const readThere: Use<T> = async (session) => {
    requireUnchanged(session, ownSession)
    return read(session)
  }
  return userSession.lend(readThere, { signal, sql, isReader: true })
}
