import type { Stop } from '@/providers/common/runningQueries'
import { refuseOpenTransaction } from '@/providers/rowEdits/refuseOpenTransaction'
import type { RowEditDriver, RowEditSession } from '@/providers/rowEdits/rowEditDriver'
import type { ActivePostgresConnection } from './activeConnection'
import type { ServerSession } from './serverSession'

export const createPostgresRowDriver = (
  getActive: (connectionId: string) => ActivePostgresConnection,
): RowEditDriver => ({
  dialect: 'postgres',
  describeTarget: ({ connectionId }) => ({ readOnly: getActive(connectionId).profile.readOnly ?? false }),
  getQueries: ({ connectionId }) => getActive(connectionId).queries,
  withSession: ({ connectionId }, use, signal) => {
    const connection = getActive(connectionId)
    const lend = (session: ServerSession) =>
      use(createEditSession(session, () => connection.cancelStatement(session.client)))
    return connection.userSession.lend(lend, { signal })
  },
})

/**
 * A server that gives up waiting for a lock says so. Without a limit the client would give up first, with an unclear
 * error. Other servers speak the same protocol and have no such setting.
 */
const BEGIN = `BEGIN; SELECT set_config(name, '20s', true) FROM pg_catalog.pg_settings
  WHERE name = 'lock_timeout' AND setting = '0'`

const createEditSession = (session: ServerSession, stop: Stop): RowEditSession => {
  const execute = async (sql: string): Promise<void> => {
    await session.send((client) => client.query(sql))
  }
  return {
    begin: () => {
      refuseOpenTransaction(session.isInTransaction)
      return execute(BEGIN)
    },
    run: async ({ sql, positionalParams }) => {
      const { rows, rowCount } = await session.send((client) => client.query(sql, positionalParams))
      return { rows, affectedRows: rowCount ?? 0 }
    },
    commit: () => execute('COMMIT'),
    rollback: () => execute('ROLLBACK'),
    stop,
    isLost: () => session.isLost,
  }
}
