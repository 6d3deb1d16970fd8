import type { Pool } from 'mysql2/promise'
import type { QueryOutput } from '@/providers/common/answerQuery'
import { readAsGuest } from '@/providers/common/readAsGuest'
import { SessionSlots } from '@/providers/common/sessionSlots'
import { requireUnchanged, type SessionSource } from '@/providers/common/userSession'
import type { ReadRequest } from '@/shared/data/queryRequest'
import type { ActiveMysqlConnection } from './activeConnection'
import { getClient, isAlive } from './liveClients'
import { POOL_SIZE } from './openPool'
import { ServerSession } from './serverSession'

export const lendFrom = (pool: Pool): SessionSource<ServerSession> => ({
  slots: new SessionSlots(POOL_SIZE - 1),
  open: () => ServerSession.open(pool),
  isAlive: ({ client }) => isAlive(client),
  takeBack: async (session) => {
    session.hasUncommittedChanges &&= session.isInTransaction
    await session.learnRest().catch(() => {})
    return !session.client.stream.destroyed
  },
  release: ({ client }, isUsable) => (isUsable ? client.release() : client.destroy()),
})

/** Has no uncommitted changes of its own, or is the user's. */
type ReadSession = Pick<ServerSession, 'client' | 'isInTransaction'>
type Use = (session: ReadSession) => Promise<QueryOutput>

/** Set before a read in the user's transaction, which can't be made read-only any more. */
const SAVEPOINT = 'program_reads'

const readIn = async <T>(session: ReadSession, use: (session: ReadSession) => Promise<T>): Promise<T> => {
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

const readInPool = (
  { slots, readPool }: ActiveMysqlConnection,
  signal: AbortSignal,
  use: Use,
): Promise<QueryOutput> =>
  slots.use(async () => {
    const client = await getClient(readPool)
    try {
      return await readIn({ client, isInTransaction: false }, use)
    } finally {
      client.release()
    }
  }, signal)

/** Lends a session in which nothing can be changed, and which doesn't wait for what the user runs. */
export const withReader = async (
  connection: ActiveMysqlConnection,
  { sql, rerunOf }: ReadRequest,
  signal: AbortSignal,
  use: Use,
): Promise<QueryOutput> => {
  const { userSession, cancelStatement } = connection
  const ownSession = rerunOf?.ownSession
  if (ownSession) {
    const readThere = async (session: ServerSession) => {
      requireUnchanged(session, ownSession)
      return readIn(session, use)
    }
    return userSession.lend(readThere, { signal, sql, isReader: true })
  }
  const committed = await readInPool(connection, signal, use)
  if (committed.error !== undefined || !userSession.atRest?.hasUncommittedChanges) return committed
  // What ran in a read-only session can change nothing in the user's either, and no setting there would prevent it.
  const own = await readAsGuest(cancelStatement, (guest, unlessWanted) =>
    userSession.lend((session) => readIn(session, () => unlessWanted(session.client, () => use(session))), {
      ...guest,
      signal,
      sql,
    }),
  )
  return own ?? committed
}
