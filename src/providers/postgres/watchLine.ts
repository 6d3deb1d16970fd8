/*
 * Watches over a pending answer by asking the server, through a separate pool, whether the process
 * behind the client is still busy.
 */
import type { PoolClient } from 'pg'
import { answersInTime, cutDeadLine, ENDING_MS } from '@/providers/common/answersInTime'
import type { ActivePostgresConnection } from './activeConnection'

const ASK_WHETHER_BUSY = `SELECT FROM pg_catalog.pg_stat_activity WHERE pid = $1 AND state NOT LIKE 'idle%'`

/** Passes on the answer, and cuts the client's line if it dies before that comes. */
export const watchLine = <T>(
  { catalogPool }: Pick<ActivePostgresConnection, 'catalogPool'>,
  { processID, connection }: PoolClient,
  answer: Promise<T>,
  { cutsUnreachable = true } = {},
): Promise<T> => {
  void cutDeadLine(answer, connection.stream, async () => {
    const asking = catalogPool.query(ASK_WHETHER_BUSY, [processID]).catch(() => ({ rowCount: 1 }))
    // No row means that the server has finished although the answer is still missing, so the line
    // counts as dead. A failed question counts as one row and spares the line; silence leaves the
    // choice to cutsUnreachable.
    return (await answersInTime(asking, ENDING_MS)) ? (await asking).rowCount === 0 : cutsUnreachable
  })
  return answer
}
