import type { SessionWish, TurnOutcome } from '@/providers/common/heldSessions'
import type { ActiveSqlServerConnection } from './activeConnection'
import type { ServerSession } from './client/serverSession'

const LOST =
  'The connection was lost, and with it your open transaction or temporary tables. Changes that were not committed were rolled back.'

/** Rejects when no session can be had. */
export const withSession = async <T>(
  connection: ActiveSqlServerConnection,
  use: (session: ServerSession) => Promise<T>,
  wish: SessionWish = {},
): Promise<T> => {
  const turn = await connection.heldSessions.takeTurn(wish)
  const session =
    turn.held ??
    (await connection.pool.acquire().catch((error) => {
      turn.end({ wasRolledBack: true })
      throw error
    }))
  try {
    await session.idle
    if (session.isLost) throw new Error(LOST)
    return await use(session)
  } catch (error) {
    throw turn.held && session.isLost ? new Error(LOST, { cause: error }) : error
  } finally {
    void giveBack(session, connection, turn.end)
  }
}

/** Nobody waits for this: a cancelled statement may take its time to end. */
const giveBack = async (
  session: ServerSession,
  { pool }: ActiveSqlServerConnection,
  endTurn: (outcome: TurnOutcome<ServerSession>) => void,
): Promise<void> => {
  if (!session.isInTransaction) await session.idle
  const { isLost, isInTransaction, hasTemporaryTables } = session
  if (!isLost && (isInTransaction || hasTemporaryTables) && pool.isOpen) return endTurn({ keep: session })
  session.release()
  endTurn({ wasRolledBack: isLost })
}
