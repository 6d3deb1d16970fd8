import { createRowReader } from '@/providers/common/cellValues'
import { findCatalogTable } from '@/providers/common/findCatalogTable'
import { findColumn } from '@/providers/rowEdits/columnValues'
import type { RowEditDriver, RowEditSession } from '@/providers/rowEdits/rowEditDriver'
import type { CatalogColumn } from '@/shared/data/schemaCatalog'
import type { TableRef } from '@/shared/data/tableRef'
import type { ActiveOracleConnection } from './activeConnection'
import { bindValue } from './client/boundValues'
import type { ServerSession } from './client/serverSession'
import { withSession } from './withSession'

/** The catalog holds a single schema, so the name alone finds the table. */
const findColumns = ({ lastCatalog }: ActiveOracleConnection, { tableName }: TableRef) =>
  findCatalogTable(lastCatalog?.tables ?? [], '', tableName)?.columns

export const createOracleRowDriver = (
  getActive: (connectionId: string) => ActiveOracleConnection,
): RowEditDriver => ({
  dialect: 'oracle',
  describeTarget: (table) => {
    const connection = getActive(table.connectionId)
    return { readOnly: connection.profile.readOnly ?? false, columns: findColumns(connection, table) }
  },
  withSession: (connectionId, use, table) => {
    const connection = getActive(connectionId)
    const columns = findColumns(connection, table)
    return withSession(connection.pool, (session) => use(createEditSession(session, columns)))
  },
})

const createEditSession = (session: ServerSession, columns: CatalogColumn[] = []): RowEditSession => ({
  // The first statement opens the transaction. One of the user's can't be open: what they run is committed.
  begin: () => {},
  run: async ({ sql, namedParams, paramColumns, rowIdParam }) => {
    const binds = Object.entries(namedParams).map(([name, value]) => {
      const column = findColumn(columns, paramColumns[name] ?? '')
      return [name, bindValue(value, column?.dataType)]
    })
    const answer = await session.execute(sql, { binds: Object.fromEntries(binds), rowIdBind: rowIdParam })
    const readRow = createRowReader(answer.columns.map(({ name }) => name))
    return { rows: answer.rows.map(readRow), affectedRows: answer.affectedRows ?? 1, newRowId: answer.rowId }
  },
  commit: () => session.commit(),
  rollback: () => session.rollback(),
})
