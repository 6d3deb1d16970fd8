/*
 * Joins flat catalog rows into one nested entry per table. Columns, indexes and foreign keys are
 * first grouped under a text key made of schema and table, then each table row picks up its groups
 * by that key, so the lists aren't searched again for every table. The caller supplies
 * describeColumn and measure for what differs between servers.
 */
import type {
  CatalogColumn,
  CatalogForeignKey,
  CatalogIndex,
  CatalogTable,
} from '@/shared/data/schemaCatalog'
import { groupBy } from '@/shared/groupBy'
import { describeReference } from './describeReference'
import { letOthersIn } from './letOthersIn'

/** The rows of a server's catalog, whose statements name their columns like this. */
export interface OfTable {
  TABLE_SCHEMA: string
  TABLE_NAME: string
}

export interface OfColumn extends OfTable {
  COLUMN_NAME: string
}

/**
 * A key over two columns takes two rows with one FK_NAME, and becomes two entries of that name.
 */
export interface ForeignKeyRow extends OfColumn {
  FK_NAME: string
  REF_SCHEMA: string
  REF_TABLE: string
  REF_COLUMN: string
}

/** There is one for each column of an index. */
export interface IndexRow extends OfTable {
  INDEX_NAME: string
  IS_UNIQUE: boolean | number
  IS_PRIMARY: boolean | number
  INDEX_TYPE?: string | null
  /** Null for an indexed expression. */
  COLUMN_NAME: string | null
}

// A dot could be part of each name.
const getTable = (row: OfTable): string => `${row.TABLE_SCHEMA}\0${row.TABLE_NAME}`
const getColumn = (row: OfColumn): string => `${getTable(row)}\0${row.COLUMN_NAME}`

const describeForeignKey = (row: ForeignKeyRow): CatalogForeignKey => ({
  name: row.FK_NAME,
  column: row.COLUMN_NAME,
  referencedSchema: row.REF_SCHEMA,
  referencedTable: row.REF_TABLE,
  referencedColumn: row.REF_COLUMN,
})

/**
 * Columns keep the order of the rows, and an expression leaves no entry. Number() lets true and 1
 * both count as yes.
 */
const assembleIndexes = (rows: readonly IndexRow[] = []): CatalogIndex[] =>
  Array.from(
    groupBy(rows, ({ INDEX_NAME }) => INDEX_NAME),
    ([name, parts]) => ({
      name,
      columns: parts.flatMap(({ COLUMN_NAME }) => COLUMN_NAME ?? []),
      isUnique: parts.some(({ IS_UNIQUE }) => Number(IS_UNIQUE) === 1),
      isPrimary: parts.some(({ IS_PRIMARY }) => Number(IS_PRIMARY) === 1),
      type: parts[0]?.INDEX_TYPE ?? undefined,
    }),
  )

/**
 * Leaves out what assembleTables works out itself from the key rows.
 */
type OwnFacts = Omit<CatalogColumn, 'isPrimaryKey' | keyof ReturnType<typeof describeReference>>

interface ServerTables<TableRow, ColumnRow> {
  tableRows: readonly TableRow[]
  columnRows: readonly ColumnRow[]
  keyColumnRows: readonly OfColumn[]
  foreignKeyRows: readonly ForeignKeyRow[]
  indexRows: readonly IndexRow[]
  describeColumn(row: ColumnRow): OwnFacts
  measure(row: TableRow): Pick<CatalogTable, 'rowCountEstimate' | 'storageSizeBytes' | 'isPart'>
}

/** Gives each table what the server lists apart from it, in any order. */
export const assembleTables = async <
  TableRow extends OfTable & { TABLE_TYPE: string },
  ColumnRow extends OfColumn,
>({
  tableRows,
  columnRows,
  keyColumnRows,
  foreignKeyRows,
  indexRows,
  describeColumn,
  measure,
}: ServerTables<TableRow, ColumnRow>): Promise<CatalogTable[]> => {
  const keyColumns = new Set(keyColumnRows.map(getColumn))
  // If a column is in several foreign keys, the last row wins here; the table's own list below
  // keeps them all.
  const foreignKeyOf = new Map(foreignKeyRows.map((row) => [getColumn(row), describeForeignKey(row)]))
  const foreignKeys = groupBy(foreignKeyRows, getTable)
  const indexes = groupBy(indexRows, getTable)
  const columns = groupBy(columnRows, getTable)
  const tables: CatalogTable[] = []
  // The callback fills the list of tables, so it is complete only after this wait.
  await letOthersIn(tableRows, (row) => {
    const key = getTable(row)
    const own = columns.get(key)?.map((column) => ({
      ...describeColumn(column),
      isPrimaryKey: keyColumns.has(getColumn(column)),
      ...describeReference(foreignKeyOf.get(getColumn(column))),
    }))
    // A type other than exactly VIEW counts as a table. Without column, index or key rows the
    // lists are empty, not missing.
    tables.push({
      schema: row.TABLE_SCHEMA,
      name: row.TABLE_NAME,
      fullName: `${row.TABLE_SCHEMA}.${row.TABLE_NAME}`,
      kind: row.TABLE_TYPE === 'VIEW' ? 'view' : 'table',
      ...measure(row),
      columns: own?.sort((a, b) => a.ordinalPosition - b.ordinalPosition) ?? [],
      indexes: assembleIndexes(indexes.get(key)),
      foreignKeys: foreignKeys.get(key)?.map(describeForeignKey) ?? [],
    })
  })
  return tables
}
