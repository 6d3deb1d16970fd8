import { describeCatalogTarget } from '@/providers/rowEdits/describeCatalogTarget'
import { refuseOpenTransaction } from '@/providers/rowEdits/refuseOpenTransaction'
import type { RowEditDriver, RowEditSession } from '@/providers/rowEdits/rowEditDriver'
import type { ActivePostgresConnection } from './activeConnection'
import type { ServerSession } from './serverSession'
import { watchLine } from './watchLine'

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

const createEditSession = (connection: ActivePostgresConnection, session: ServerSession): RowEditSession => {
  const { client } = session
  const send = (sql: string, values?: unknown[]) =>
    watchLine(
      connection,
      client,
      session.send(() => client.query(sql, values)),
    )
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
    stop: () => connection.cancelStatement(client),
    isLost: () => session.isLost,
  }
}
