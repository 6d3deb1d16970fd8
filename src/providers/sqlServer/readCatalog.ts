import { assembleCatalog } from '@/providers/common/assembleCatalog'
import { assembleIndexes, type IndexColumn } from '@/providers/common/assembleIndexes'
import { describeReference } from '@/providers/common/describeReference'
import { describeRoutine } from '@/providers/common/describeRoutine'
import { groupRows } from '@/providers/common/groupRows'
import { toNameKey } from '@/providers/common/toNameKey'
import type {
  CatalogColumn,
  CatalogForeignKey,
  CatalogTable,
  SchemaCatalog,
} from '@/shared/data/schemaCatalog'
import type { ActiveSqlServerConnection } from './activeConnection'
import type { CatalogRows, ColumnRow, ForeignKeyRow, IndexRow, OfTable } from './catalogRows'
import { CATALOG_SQL, CATALOG_WITHOUT_DEFINITIONS_SQL } from './catalogSql'
import { isLockTimeout, withReader } from './withSession'

const getTable = (row: OfTable): string => toNameKey(row.TABLE_SCHEMA, row.TABLE_NAME)
const getColumn = (row: OfTable & { COLUMN_NAME: string }): string =>
  toNameKey(getTable(row), row.COLUMN_NAME)

const describeForeignKey = (row: ForeignKeyRow): CatalogForeignKey => ({
  name: row.FK_NAME,
  column: row.COLUMN_NAME,
  referencedSchema: row.REF_SCHEMA,
  referencedTable: row.REF_TABLE,
  referencedColumn: row.REF_COLUMN,
})

const describeIndexColumn = (row: IndexRow): IndexColumn => ({
  name: row.INDEX_NAME,
  column: row.COLUMN_NAME,
  isUnique: row.IS_UNIQUE,
  isPrimary: row.IS_PRIMARY,
  type: row.INDEX_TYPE,
})

const describeColumn = (row: ColumnRow, isPrimaryKey: boolean, key?: CatalogForeignKey): CatalogColumn => ({
  name: row.COLUMN_NAME,
  // The type's old name suggests a time, but it holds none.
  dataType: row.DATA_TYPE === 'timestamp' ? 'rowversion' : row.DATA_TYPE,
  nullable: row.IS_NULLABLE === 'YES',
  isPrimaryKey,
  ...describeReference(key),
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
    if (!isLockTimeout(error)) throw error
    return read(CATALOG_WITHOUT_DEFINITIONS_SQL)
  })
}

export const readCatalog = async (connection: ActiveSqlServerConnection): Promise<SchemaCatalog> => {
  const [tableRows, columnRows, keyColumnRows, foreignKeyRows, indexRows, routineRows, triggerRows] =
    await readRows(connection)

  const keyColumns = new Set(keyColumnRows.map(getColumn))
  const foreignKeys = groupRows(foreignKeyRows, getTable, describeForeignKey)
  const foreignKeyOf = new Map(foreignKeyRows.map((row) => [getColumn(row), describeForeignKey(row)]))
  const indexColumns = groupRows(indexRows, getTable, describeIndexColumn)
  const columns = groupRows(columnRows, getTable, (row) =>
    describeColumn(row, keyColumns.has(getColumn(row)), foreignKeyOf.get(getColumn(row))),
  )

  const tables = tableRows.map((row): CatalogTable => {
    const key = getTable(row)
    return {
      schema: row.TABLE_SCHEMA,
      name: row.TABLE_NAME,
      fullName: `${row.TABLE_SCHEMA}.${row.TABLE_NAME}`,
      kind: row.TABLE_TYPE === 'VIEW' ? 'view' : 'table',
      rowCountEstimate: Number(row.ROW_COUNT),
      columns: columns.get(key) ?? [],
      indexes: assembleIndexes(indexColumns.get(key)),
      foreignKeys: foreignKeys.get(key) ?? [],
    }
  })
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
  return assembleCatalog(connection.profile, 'tsql', {
    schemas: [...tables, ...routines].map(({ schema }) => schema),
    tables,
    routines: [...routines, ...triggers],
  })
}
