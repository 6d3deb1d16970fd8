import type { RowDataPacket } from 'mysql2'
import { answersInTime } from '@/providers/common/answersInTime'
import type { ActiveMysqlConnection } from './activeConnection'
import { readSurroundings, type ServerSession } from './serverSession'

export const KEEP_PARTS =
  'Tables without transactions, such as those of MyISAM, keep what had changed by then: check before you try again.'

export const NOT_ALL_UNDONE =
  'Not everything was undone: tables without transactions, such as those of MyISAM, keep their changes.'

/** MariaDB knows when a MyISAM table was last changed. MySQL answers that from a cache. */
const FIND_TABLE = `SELECT 1 FROM information_schema.TABLES WHERE TABLE_TYPE = 'BASE TABLE'
  AND TABLE_SCHEMA NOT IN ('information_schema', 'mysql', 'performance_schema', 'sys')
  AND ENGINE NOT IN (SELECT ENGINE FROM information_schema.ENGINES WHERE TRANSACTIONS = 'YES')
  /*M! AND NOT (ENGINE = 'MyISAM' AND UPDATE_TIME < NOW() - INTERVAL ? SECOND) */ LIMIT 1`

/**
 * Whether the server may have changed a table on which it can't undo that, since the session's transaction or run
 * began. It doesn't tell which ones a statement has changed, perhaps by a trigger or a function, and its list lacks the
 * temporary ones.
 */
export const mayKeepParts = async (
  { cancelPool }: Pick<ActiveMysqlConnection, 'cancelPool'>,
  session: ServerSession,
): Promise<boolean> => {
  // The server's clock counts whole seconds.
  const seconds = (performance.now() - session.beganAt) / 1000 + 2
  let mayKeep = true
  const ask = async () => {
    if (session.hasOwnThings && (await readSurroundings(session.client)).hasTables !== false) return
    const [tables] = await cancelPool.query<RowDataPacket[]>(FIND_TABLE, [seconds])
    mayKeep = tables.length > 0
  }
  await answersInTime(ask())
  return mayKeep
}
