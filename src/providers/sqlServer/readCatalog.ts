/*
 * Reads the whole catalog of a connection with one SQL text and assembles it into the form that
 * the providers share. The answer's record sets are taken by position, so their order has to match
 * that of the SELECTs in the text. Tables are assembled from five of them, routines and triggers
 * are described one by one, and `assembleCatalog` joins the lot.
 */
import { assembleCatalog } from '@/providers/common/assembleCatalog'
import { assembleTables } from '@/providers/common/assembleTables'
import { describeRoutine } from '@/providers/common/describeRoutine'
import type { SchemaCatalog } from '@/shared/data/schemaCatalog'
import type { ActiveSqlServerConnection } from './activeConnection'
import type { CatalogRows, ColumnRow } from './catalogRows'
import { CATALOG_SQL, CATALOG_WITHOUT_DEFINITIONS_SQL } from './catalogSql'
import { isLockTimeout, withReader } from './withSession'

const describeColumn = (row: ColumnRow) => ({
  name: row.COLUMN_NAME,
  // The type's old name suggests a time, but it holds none.
  dataType: row.DATA_TYPE === 'timestamp' ? 'rowversion' : row.DATA_TYPE,
  nullable: row.IS_NULLABLE === 'YES',
  defaultValue: row.COLUMN_DEFAULT,
  maxLength: row.CHARACTER_MAXIMUM_LENGTH,
  precision: row.NUMERIC_PRECISION,
  scale: row.NUMERIC_SCALE,
  ordinalPosition: row.ORDINAL_POSITION,
  isIdentity: row.IS_IDENTITY,
  isComputed: row.IS_COMPUTED,
})

/** One session reads everything. It sees the new tables of the user's open transaction, too. */
const readRows = (connection: ActiveSqlServerConnection) => {
  const read = (sql: string) => withReader(connection, (session) => session.read<CatalogRows>(sql))
  return read(CATALOG_SQL).catch((error) => {
    // Only a lock timeout leads to a second try, with the other text and through `withReader`
    // again. If that fails as well, its error goes to the caller.
    if (!isLockTimeout(error)) throw error
    return read(CATALOG_WITHOUT_DEFINITIONS_SQL)
  })
}

export const readCatalog = async (connection: ActiveSqlServerConnection): Promise<SchemaCatalog> => {
  const [tableRows, columnRows, keyColumnRows, foreignKeyRows, indexRows, routineRows, triggerRows] =
    await readRows(connection)

  const tables = await assembleTables({
    tableRows,
    columnRows,
    keyColumnRows,
    foreignKeyRows,
    indexRows,
    describeColumn,
    measure: (row) => ({ rowCountEstimate: Number(row.ROW_COUNT) }),
  })
  // Whatever isn't called FUNCTION counts as a procedure.
  const routines = routineRows.map((row) =>
    describeRoutine(
      row.ROUTINE_TYPE === 'FUNCTION' ? 'function' : 'procedure',
      row.ROUTINE_SCHEMA,
      row.ROUTINE_NAME,
      row.ROUTINE_DEFINITION,
    ),
  )
  const triggers = triggerRows.map((row) =>
    describeRoutine('trigger', row.TRIGGER_SCHEMA, row.TRIGGER_NAME, row.DEFINITION),
  )
  // The schemas come from tables and routines, repeats included. A trigger on a table lives in
  // that table's schema, so triggers add none.
  return assembleCatalog(connection.profile, 'tsql', {
    schemas: [...tables, ...routines].map(({ schema }) => schema),
    tables,
    routines: [...routines, ...triggers],
  })
}
