/*
 * Lends PostgreSQL sessions from the connection's pool, both for the user's own statements and for
 * reads beside them. The source describes how a session is opened, checked, taken back and
 * released. A reader picks the session whose data the user expects to see: the one a rerun belongs
 * to, the user's while it holds uncommitted changes, or else another one.
 */
import type { Pool } from 'pg'
import type { QueryOutput } from '@/providers/common/answerQuery'
import { readAsGuest } from '@/providers/common/readAsGuest'
import { SessionSlots } from '@/providers/common/sessionSlots'
import { requireUnchanged, type SessionSource } from '@/providers/common/userSession'
import type { ReadRequest } from '@/shared/data/queryRequest'
import type { ActivePostgresConnection } from './activeConnection'
import { POOL_SIZE } from './openPool'
import { ServerSession } from './serverSession'

type Use<T> = (session: ServerSession) => Promise<T>

/** A session that has been idle may have died meanwhile, and is replaced. */
const openSession = async (pool: Pool): Promise<ServerSession> => {
  for (;;) {
    // This has to be read before connect, which takes a client out of the idle ones.
    const isNew = pool.idleCount === 0
    const session = new ServerSession(await pool.connect())
    if (isNew || (await session.catchUp())) return session
    // Passing true destroys the client instead of returning it, so the next round can't get the
    // same dead one.
    session.client.release(true)
  }
}

export const lendFrom = ({
  pool,
  cancelStatement,
}: Pick<ActivePostgresConnection, 'pool' | 'cancelStatement'>): SessionSource<ServerSession> => ({
  slots: new SessionSlots(POOL_SIZE - 1),
  open: async (isUsers) => {
    const session = await openSession(pool)
    if (isUsers) await session.learnStart()
    return session
  },
  isAlive: (session) => session.catchUp(),
  takeBack: async (session, isReader) => {
    if (!isReader) session.noteChanges()
    if (session.isLost && !pool.ending) void cancelStatement(session.client)
    return !session.isLost && !pool.ending
  },
  // A client with an open transaction is destroyed too; otherwise its next borrower would continue
  // that transaction.
  release: ({ client, isInTransaction }, isUsable) => client.release(!isUsable || isInTransaction),
})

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
      // The rerun makes sense only in the session it came from, so this check comes before the
      // read.
      requireUnchanged(session, ownSession)
      return session.readOnly(() => use(session), { isUsersText: true })
    }
    return userSession.lend(readThere, { signal, sql, isReader: true })
  }
  // Other sessions can't see uncommitted changes. A guest read that gives no output is tried
  // again, and the condition is checked anew because the transaction may have ended meanwhile.
  while (userSession.atRest?.hasUncommittedChanges) {
    const output = await readAsGuest(connection.cancelStatement, (guest, unlessWanted) =>
      userSession.lend(
        (session) => session.readOnly(() => unlessWanted(session.client, () => use(session))),
        { ...guest, signal, sql },
      ),
    )
    if (output) return output
  }
  return userSession.lendOther((session) => session.readOnly(() => use(session)), signal)
}
