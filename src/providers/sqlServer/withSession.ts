import type { ActiveSqlServerConnection } from './activeConnection'
import type { ServerSession } from './client/serverSession'

/** Rejects when no session can be had. */
export const withSession = async <T>(
  connection: ActiveSqlServerConnection,
  use: (session: ServerSession) => Promise<T>,
): Promise<T> => {
  const session = connection.heldSessions.pop() ?? (await connection.pool.acquire())
  await session.idle
  if (session.isLost) {
    session.release()
    throw new Error('The connection was lost, and with it your open transaction or temporary tables.')
  }
  try {
    return await use(session)
  } finally {
    void giveBack(session, connection)
  }
}

/** Nobody waits for this: a cancelled statement may take its time to end. */
const giveBack = async (
  session: ServerSession,
  { pool, heldSessions }: ActiveSqlServerConnection,
): Promise<void> => {
  if (!session.isInTransaction) await session.idle
  if ((session.isInTransaction || session.hasTemporaryTables) && pool.isOpen) heldSessions.push(session)
  else session.release()
}
