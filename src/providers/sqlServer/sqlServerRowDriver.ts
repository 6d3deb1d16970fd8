/*
 * Lets the shared row editor change SQL Server rows. Each edit borrows the connection's user
 * session, the same one that runs the user's scripts, and wraps it in an edit session that begins,
 * runs, and commits or rolls back. Column types from the catalog decide how numbers are sent, and
 * a count query appended to each statement tells how many rows it touched.
 */
import { createRowReader } from '@/providers/common/cellValues'
import { writeDecimal } from '@/providers/common/writeDecimal'
import { findColumn } from '@/providers/rowEdits/columnValues'
import { describeCatalogTarget } from '@/providers/rowEdits/describeCatalogTarget'
import { refuseOpenTransaction } from '@/providers/rowEdits/refuseOpenTransaction'
import type { RowEditDriver, RowEditSession } from '@/providers/rowEdits/rowEditDriver'
import type { CellValue } from '@/shared/data/cellValue'
import type { CatalogColumn } from '@/shared/data/schemaCatalog'
import type { TableRef } from '@/shared/data/tableRef'
import { formatQualifiedTable } from '@/shared/sql/quoting'
import type { ActiveSqlServerConnection } from './activeConnection'
import type { RecordSet } from './client/readAnswer'
import type { ServerSession } from './client/serverSession'
import { needsNoTransaction } from './withSession'

export const createSqlServerRowDriver = (
  getActive: (connectionId: string) => ActiveSqlServerConnection,
): RowEditDriver => ({
  dialect: 'tsql',
  describeTarget: (table) => describeCatalogTarget(getActive(table.connectionId), table),
  getQueries: ({ connectionId }) => getActive(connectionId).queries,
  withSession: (table, use, signal) => {
    const connection = getActive(table.connectionId)
    const { columns } = describeCatalogTarget(connection, table)
    return connection.userSession.lend((session) => use(createEditSession(session, table, columns)), {
      signal,
    })
  },
})

/** As text: the client sends fractions as floats, and the server makes 0 of a float with too many decimals. */
const toServerValue = (value: CellValue, dataType = ''): CellValue => {
  if (typeof value !== 'number' || Number.isInteger(value) || !/^(decimal|numeric)/i.test(dataType))
    return value
  // String() may use an exponent, so both parts count. 1.5e-7 splits into '1.5' and '-7', which
  // gives the digits 15 and a scale of 1 + 7 = 8, that is 0.00000015.
  const [mantissa = '', exponent = '0'] = String(value).split('e')
  const [whole = '', fraction = ''] = mantissa.split('.')
  return writeDecimal(BigInt(whole + fraction), fraction.length - Number(exponent))
}

const readRows = ({ columns, rows }: RecordSet): Record<string, unknown>[] =>
  rows.map(createRowReader(columns.map(({ name }) => name)))

/** By itself the server would wait for locks without an end. The session is reset afterwards. */
const BEGIN = 'SET LOCK_TIMEOUT 20000; BEGIN TRANSACTION'

const createEditSession = (
  session: ServerSession,
  { schema, tableName }: TableRef,
  columns: readonly CatalogColumn[] = [],
): RowEditSession => {
  const execute = async (sql: string): Promise<void> => {
    await session.send(sql)
  }
  const table = formatQualifiedTable(schema, tableName, 'tsql')
  // Shared by the statements of one edit session: once the hint below was needed, later statements
  // on this table carry it from the start.
  let target = table
  return {
    begin: () => {
      // Must come before BEGIN. The session is the user's own, and a nested BEGIN would only raise
      // the transaction count, so a later ROLLBACK would undo the user's open work too.
      refuseOpenTransaction(session.isInTransaction)
      return execute(BEGIN)
    },
    run: async ({ sql, namedParams, paramColumns }) => {
      const values = Object.entries(namedParams).map(([name, value]) => {
        // A parameter without a known column gets an empty type, and its value is then sent as it
        // is.
        const column = findColumn(columns, paramColumns[name] ?? '')
        return [name, toServerValue(value, column?.dataType)]
      })
      // The answer's own counts include those of triggers, and are missing with SET NOCOUNT ON.
      const send = () => {
        // The replacement is a function because a '$' in a table name would otherwise be read as a
        // replacement pattern. Just the first mention of the table is changed.
        const text = sql.replace(table, () => target)
        return session.send(`${text};\nSELECT @@ROWCOUNT`, Object.fromEntries(values))
      }
      const { recordSets } = await send().catch(async (error) => {
        // The retry needs the transaction to be still open: if the server had ended it, the second
        // attempt would commit by itself and could not be rolled back.
        if (!needsNoTransaction(error) || !session.isInTransaction) throw error
        target = `${table} WITH (SNAPSHOT)`
        return send()
      })
      // The count is the last record set, so it must be taken first. A statement that returns its
      // row leaves [row, count]; one that returns nothing leaves just [count], and rows is then
      // empty.
      const count = recordSets.pop()
      const returned = recordSets.pop()
      return { rows: returned ? readRows(returned) : [], affectedRows: Number(count?.rows[0]?.[0]) }
    },
    commit: () => execute('COMMIT TRANSACTION'),
    rollback: () => execute('ROLLBACK TRANSACTION'),
    stop: async () => session.cancel(),
    isLost: () => session.isLost,
  }
}
