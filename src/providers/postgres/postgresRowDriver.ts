import { answersInTime, cutDeadLine, ENDING_MS } from '@/providers/common/answersInTime'
import { describeCatalogTarget } from '@/providers/rowEdits/describeCatalogTarget'
import { refuseOpenTransaction } from '@/providers/rowEdits/refuseOpenTransaction'
import type { RowEditDriver, RowEditSession } from '@/providers/rowEdits/rowEditDriver'
import type { ActivePostgresConnection } from './activeConnection'
import type { ServerSession } from './serverSession'

export const createPostgresRowDriver = (
  getActive: (connectionId: string) => ActivePostgresConnection,
): RowEditDriver => ({
  dialect: 'postgres',
  describeTarget: (table) => describeCatalogTarget(getActive(table.connectionId), table),
  getQueries: ({ connectionId }) => getActive(connectionId).queries,
  withSession: ({ connectionId }, use, signal) => {
    const connection = getActive(connectionId)
    return connection.userSession.lend((session) => use(createEditSession(connection, session)), { signal })
  },
})

/**
 * A server that gives up waiting for a lock says so. Without a limit the client would give up first, with an unclear
 * error. Other servers speak the same protocol and have no such setting.
 */
const BEGIN = `BEGIN; SELECT set_config(name, '20s', true) FROM pg_catalog.pg_settings
  WHERE name = 'lock_timeout' AND setting = '0'`

const ASK_WHETHER_IDLE = `SELECT FROM pg_catalog.pg_stat_activity WHERE pid = $1 AND state LIKE 'idle%'`

const createEditSession = (
  { catalogPool, cancelStatement }: ActivePostgresConnection,
  session: ServerSession,
): RowEditSession => {
  const { client } = session
  const isIdle = async () => {
    const asking = catalogPool.query(ASK_WHETHER_IDLE, [client.processID]).catch(() => ({ rowCount: 0 }))
    // No answer, because this line has died, too.
    return !(await answersInTime(asking, ENDING_MS)) || (await asking).rowCount !== 0
  }
  const send = (sql: string, values?: unknown[]) => {
    const answer = session.send(() => client.query(sql, values))
    void cutDeadLine(answer, client.connection.stream, isIdle)
    return answer
  }
  const execute = async (sql: string): Promise<void> => {
    await send(sql)
  }
  return {
    begin: () => {
      refuseOpenTransaction(session.isInTransaction)
      return execute(BEGIN)
    },
    run: async ({ sql, positionalParams }) => {
      const { rows, rowCount } = await send(sql, positionalParams)
      return { rows, affectedRows: rowCount ?? 0 }
    },
    commit: () => execute('COMMIT'),
    rollback: () => execute('ROLLBACK'),
    stop: () => cancelStatement(client),
    isLost: () => session.isLost,
  }
}
