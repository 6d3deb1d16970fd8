import { assembleCatalog } from '@/providers/common/assembleCatalog'
import { describeReference } from '@/providers/common/describeReference'
import { describeRoutine } from '@/providers/common/describeRoutine'
import { groupRows } from '@/providers/common/groupRows'
import type {
  CatalogColumn,
  CatalogForeignKey,
  CatalogIndex,
  CatalogTable,
  SchemaCatalog,
} from '@/shared/data/schemaCatalog'
import type { ActiveSqlServerConnection } from './activeConnection'
import type { CatalogRows, ColumnRow, ForeignKeyRow, IndexRow, OfTable } from './catalogRows'
import { CATALOG_SQL } from './catalogSql'
import { withSession } from './withSession'

const toKey = (...names: string[]): string => names.join('.')
const getTable = (row: OfTable): string => toKey(row.TABLE_SCHEMA, row.TABLE_NAME)
const getColumn = (row: OfTable & { COLUMN_NAME: string }): string => toKey(getTable(row), row.COLUMN_NAME)

const describeForeignKey = (row: ForeignKeyRow): CatalogForeignKey => ({
  name: row.FK_NAME,
  column: row.COLUMN_NAME,
  referencedSchema: row.REF_SCHEMA,
  referencedTable: row.REF_TABLE,
  referencedColumn: row.REF_COLUMN,
})

/** One table's indexes; each row is a column of one. */
const describeIndexes = (rows: IndexRow[] = []): CatalogIndex[] =>
  Array.from(
    groupRows(
      rows,
      (row) => row.INDEX_NAME,
      (row) => row,
    ),
    ([name, columns]) => ({
      name,
      columns: columns.map((row) => row.COLUMN_NAME),
      isUnique: columns.every((row) => row.IS_UNIQUE),
      isPrimary: columns.every((row) => row.IS_PRIMARY),
      type: columns[0]?.INDEX_TYPE,
    }),
  )

const describeColumn = (row: ColumnRow, isPrimaryKey: boolean, key?: CatalogForeignKey): CatalogColumn => ({
  name: row.COLUMN_NAME,
  dataType: row.DATA_TYPE,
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

/** One session reads it all: in the user's open transaction, whose new tables nobody else could read. */
export const readCatalog = async (connection: ActiveSqlServerConnection): Promise<SchemaCatalog> => {
  const [tableRows, columnRows, keyColumnRows, foreignKeyRows, indexRows, routineRows, triggerRows] =
    await withSession(connection, (session) => session.read<CatalogRows>(CATALOG_SQL))

  const keyColumns = new Set(keyColumnRows.map(getColumn))
  const foreignKeys = groupRows(foreignKeyRows, getTable, describeForeignKey)
  const foreignKeyOf = new Map(foreignKeyRows.map((row) => [getColumn(row), describeForeignKey(row)]))
  const indexesOf = groupRows(indexRows, getTable, (row) => row)
  const columns = groupRows(columnRows, getTable, (row) =>
    describeColumn(row, keyColumns.has(getColumn(row)), foreignKeyOf.get(getColumn(row))),
  )

  const tables = tableRows.map((row): CatalogTable => {
    const fullName = getTable(row)
    return {
      schema: row.TABLE_SCHEMA,
      name: row.TABLE_NAME,
      fullName,
      kind: row.TABLE_TYPE === 'VIEW' ? 'view' : 'table',
      rowCountEstimate: Number(row.ROW_COUNT),
      columns: columns.get(fullName) ?? [],
      indexes: describeIndexes(indexesOf.get(fullName)),
      foreignKeys: foreignKeys.get(fullName) ?? [],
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
