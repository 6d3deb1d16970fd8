import { refuseOpenTransaction } from '@/providers/rowEdits/refuseOpenTransaction'
import type { RowEditDriver, RowEditSession } from '@/providers/rowEdits/rowEditDriver'
import type { ActivePostgresConnection } from './activeConnection'
import type { ServerSession } from './serverSession'
import { withUserSession } from './withSession'

export const createPostgresRowDriver = (
  getActive: (connectionId: string) => ActivePostgresConnection,
): RowEditDriver => ({
  dialect: 'postgres',
  describeTarget: ({ connectionId }) => ({ readOnly: getActive(connectionId).profile.readOnly ?? false }),
  withSession: ({ connectionId }, use) =>
    withUserSession(getActive(connectionId), (session) => use(createEditSession(session))),
})

const createEditSession = (session: ServerSession): RowEditSession => {
  const execute = async (sql: string): Promise<void> => {
    await session.send((client) => client.query(sql))
  }
  return {
    begin: () => {
      refuseOpenTransaction(session.isInTransaction)
      return execute('BEGIN')
    },
    run: async ({ sql, positionalParams }) => {
      const { rows, rowCount } = await session.send((client) => client.query(sql, positionalParams))
      return { rows, affectedRows: rowCount ?? 0 }
    },
    commit: () => execute('COMMIT'),
    rollback: () => execute('ROLLBACK'),
  }
}
