/*
 * Writes the INSERT for a new row, either as SQL to be shown or with placeholders and bound
 * values. Both go through one writer that is handed a function for writing a value, so their
 * column lists and value order agree. The preview resolves the raw request itself, whereas the
 * parameterized form expects entries that are resolved already. Only the latter can carry the
 * clauses that return the stored row or its address.
 */
import type { InsertRowPreview, InsertRowRequest } from '@/shared/data/rowEdits'
import type { CatalogColumn } from '@/shared/data/schemaCatalog'
import type { SqlDialect } from '@/shared/data/sqlDialect'
import { formatQualifiedTable, quoteIdent } from '@/shared/sql/quoting'
import type { ColumnValueEntry } from './columnValues'
import { resolveInsertRowRequest } from './insertEntries'
import { bindParameters, type ParameterizedStatement, type WriteValue } from './parameterizedStatement'
import { createPreviewWriter } from './previewWriter'

/** How the statement tells what the database stored. */
interface InsertSqlOptions {
  /** SQL Server. */
  outputInserted?: boolean
  /** PostgreSQL and SQLite. */
  returning?: boolean
  /** Oracle. */
  oracleReturnRowId?: boolean
  /** For the columns' types, and to find a column that Oracle can name for an empty row. */
  tableColumns?: readonly CatalogColumn[]
}

/**
 * Can't clash with the names of the values, which are p0, p1 and so on.
 */
const ROW_ID_PARAM = 'out_rowid'

/** Oracle can't insert an empty row: one column must be named, and this one takes its default. */
const findFallbackOracleDefaultColumn = (tableColumns: readonly CatalogColumn[] = []): string | undefined => {
  // Computed and identity columns are passed over, as the database fills them itself.
  const writable = tableColumns.filter((column) => !column.isComputed && !column.isIdentity)
  // A column with a default wins over one that is merely nullable, whose DEFAULT is NULL. If there
  // is neither, the result is undefined and the statement ends in DEFAULT VALUES.
  const column =
    writable.find(({ defaultValue }) => (defaultValue ?? null) !== null) ??
    writable.find(({ nullable }) => nullable)
  return column?.name
}

const writeInsert = (
  schema: string,
  tableName: string,
  entries: readonly ColumnValueEntry[],
  dialect: SqlDialect,
  write: WriteValue,
  { outputInserted, tableColumns }: InsertSqlOptions,
): string => {
  const into = `INSERT INTO ${formatQualifiedTable(schema, tableName, dialect)}`
  // SQL Server wants this clause between the column list and VALUES, so it can't be appended later
  // as RETURNING is.
  const output = outputInserted ? ' OUTPUT INSERTED.*' : ''
  if (entries.length) {
    const columns = entries.map(({ column }) => quoteIdent(column, dialect))
    const values = entries.map(({ column, value }, index) => write(value, `p${index}`, column))
    return `${into} (${columns.join(', ')})${output} VALUES (${values.join(', ')})`
  }
  // MySQL has no DEFAULT VALUES; empty parentheses do the same there.
  if (dialect === 'mysql') return `${into} () VALUES ()`
  const fallback = dialect === 'oracle' ? findFallbackOracleDefaultColumn(tableColumns) : undefined
  return fallback === undefined
    ? `${into}${output} DEFAULT VALUES`
    : `${into} (${quoteIdent(fallback, dialect)}) VALUES (DEFAULT)`
}

export const buildPreviewInsertStatement = (
  request: InsertRowRequest,
  dialect: SqlDialect,
  readOnly = false,
  tableColumns?: readonly CatalogColumn[],
): InsertRowPreview => {
  const resolved = resolveInsertRowRequest(request, readOnly, tableColumns)
  if (!resolved.ok) return { ...resolved, sqlPreview: '', columns: [] }
  const { entries } = resolved
  const write = createPreviewWriter(dialect, tableColumns)
  const sql = writeInsert(request.schema, request.tableName, entries, dialect, write, { tableColumns })
  // Repeats the writer's choice for an empty row, so that the reported columns match those in the
  // SQL.
  const fallback =
    dialect === 'oracle' && !entries.length ? findFallbackOracleDefaultColumn(tableColumns) : undefined
  return {
    ok: true,
    sqlPreview: `${sql};`,
    columns: fallback === undefined ? entries.map(({ column }) => column) : [fallback],
  }
}

export const buildParameterizedInsertSql = (
  schema: string,
  tableName: string,
  entries: readonly ColumnValueEntry[],
  dialect: SqlDialect,
  options: InsertSqlOptions = {},
): ParameterizedStatement => {
  const statement = bindParameters(
    dialect,
    (bind) => writeInsert(schema, tableName, entries, dialect, bind, options),
    options.tableColumns,
  )
  if (options.returning) return { ...statement, sql: `${statement.sql} RETURNING *` }
  if (options.oracleReturnRowId) {
    // The name also goes into rowIdParam, which tells the session which parameter receives the
    // address.
    const sql = `${statement.sql} RETURNING ROWID INTO :${ROW_ID_PARAM}`
    return { ...statement, sql, rowIdParam: ROW_ID_PARAM }
  }
  return statement
}
