import type { RowDataPacket } from 'mysql2'
import { answersInTime } from '@/providers/common/answersInTime'
import type { ActiveMysqlConnection, ServerSession } from './activeConnection'
import { readState } from './sessionState'

export const KEEP_PARTS =
  'Tables without transactions, such as those of MyISAM, keep what had changed by then: check before you try again.'

const FIND_TABLE = `SELECT 1 FROM information_schema.TABLES WHERE TABLE_TYPE = 'BASE TABLE'
  AND TABLE_SCHEMA NOT IN ('information_schema', 'mysql', 'performance_schema', 'sys')
  AND ENGINE NOT IN (SELECT ENGINE FROM information_schema.ENGINES WHERE TRANSACTIONS = 'YES') LIMIT 1`

/**
 * Whether there are tables on which the server can't undo a statement. It doesn't tell which ones a statement has
 * changed, perhaps by a trigger or a function, and its list lacks the temporary ones.
 */
export const mayKeepParts = async (
  { catalogPool }: Pick<ActiveMysqlConnection, 'catalogPool'>,
  { client, hasOwnThings }: ServerSession,
): Promise<boolean> => {
  let mayKeep = true
  const ask = async () => {
    const { hasOwnTables = hasOwnThings } = await readState(client)
    if (hasOwnTables) return
    const [tables] = await catalogPool.query<RowDataPacket[]>(FIND_TABLE)
    mayKeep = tables.length > 0
  }
  await answersInTime(ask())
  return mayKeep
}
