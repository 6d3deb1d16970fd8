import { createRowReader } from '@/providers/common/cellValues'
import { describeCatalogTarget } from '@/providers/rowEdits/describeCatalogTarget'
import { refuseOpenTransaction } from '@/providers/rowEdits/refuseOpenTransaction'
import type { RowEditDriver, RowEditSession } from '@/providers/rowEdits/rowEditDriver'
import type { ActiveSqlServerConnection } from './activeConnection'
import type { RecordSet } from './client/readAnswer'
import type { ServerSession } from './client/serverSession'
import { withUserSession } from './withSession'

export const createSqlServerRowDriver = (
  getActive: (connectionId: string) => ActiveSqlServerConnection,
): RowEditDriver => ({
  dialect: 'tsql',
  describeTarget: (table) => describeCatalogTarget(getActive(table.connectionId), table),
  getQueries: ({ connectionId }) => getActive(connectionId).queries,
  withSession: ({ connectionId }, use, signal) =>
    withUserSession(getActive(connectionId), (session) => use(createEditSession(session)), { signal }),
})

const readRows = ({ columns, rows }: RecordSet): Record<string, unknown>[] =>
  rows.map(createRowReader(columns.map(({ name }) => name)))

const createEditSession = (session: ServerSession): RowEditSession => {
  const execute = async (sql: string): Promise<void> => {
    await session.send(sql)
  }
  return {
    begin: () => {
      refuseOpenTransaction(session.isInTransaction)
      return execute('BEGIN TRANSACTION')
    },
    run: async ({ sql, namedParams }) => {
      // The answer's own counts include those of triggers, and are missing with SET NOCOUNT ON.
      const { recordSets } = await session.send(`${sql};\nSELECT @@ROWCOUNT`, namedParams)
      const count = recordSets.pop()
      const returned = recordSets.pop()
      return { rows: returned ? readRows(returned) : [], affectedRows: Number(count?.rows[0]?.[0]) }
    },
    commit: () => execute('COMMIT TRANSACTION'),
    rollback: () => execute('ROLLBACK TRANSACTION'),
    stop: async () => {
      session.cancel()
      return true
    },
  }
}
