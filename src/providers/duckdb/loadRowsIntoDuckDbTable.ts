/*
 * Turns rows held in memory into a DuckDB table. Column names are made distinct first, then each
 * column gets a reader and a type inferred from what that reader returns, and the table is created
 * from these. The rows follow through an appender where the connection offers one, otherwise
 * through INSERT statements. Both ways convert a cell by the same function, so a value that
 * doesn't fit its column ends as null either way. The order of the column list ties it together:
 * definitions, appended values and literals all follow it.
 */
import { letOthersIn } from '@/providers/common/letOthersIn'
import { readDateText } from '@/shared/data/dateText'
import { disambiguateColumnNames } from '@/shared/data/disambiguateColumnNames'
import { formatSqlStringLiteral } from '@/shared/sql/literals'
import { quoteIdent } from '@/shared/sql/quoting'
import { type DuckDbColumnType, inferDuckDbType } from './columnTypes'
import { type NormalizedCell, normalizeCellForDuckDb } from './normalizeCellForDuckDb'
import { parseBigIntString, parseDoubleString, readDecimal } from './numberTexts'

/** The value as its column keeps it. What doesn't fit becomes null. */
const toStoredValue = (raw: unknown, type: DuckDbColumnType): NormalizedCell => {
  const value = normalizeCellForDuckDb(raw)
  if (value === null) return null
  switch (type) {
    case 'VARCHAR':
      return String(value)
    case 'BOOLEAN':
      return typeof value === 'boolean' ? value : null
    case 'BIGINT':
      // BigInt throws on a fraction, so it is cut off first: 2.7 becomes 2n and -2.7 becomes -2n.
      // NaN and infinities, on which it would throw too, were already made null by the
      // normalizing.
      if (typeof value === 'number') return BigInt(Math.trunc(value))
      if (typeof value === 'string') return parseBigIntString(value)
      return typeof value === 'bigint' ? value : null
    case 'DOUBLE':
      if (typeof value === 'string') return parseDoubleString(value)
      return typeof value === 'boolean' ? null : value
    case 'DATE':
    case 'TIMESTAMP': {
      const date = readDateText(String(value))
      return date ? `${date.day} ${date.time}` : null
    }
    default:
      // Exact numbers stay text, because a detour over a JavaScript number could change their
      // digits.
      return readDecimal(value) ?? null
  }
}

const toSqlLiteral = (raw: unknown, type: DuckDbColumnType): string => {
  const value = toStoredValue(raw, type)
  // Dates and exact numbers arrive here as text and are quoted like other strings, which leaves
  // the conversion to DuckDB. A bare NaN or Infinity would be read as a name, so those are quoted
  // as well. They can only come from text in a DOUBLE column.
  if (typeof value === 'string' || (typeof value === 'number' && !Number.isFinite(value)))
    return formatSqlStringLiteral(String(value), 'duckdb')
  return value === null || typeof value === 'boolean' ? String(value).toUpperCase() : String(value)
}

/** What the loader needs of a connection. Without an appender it writes statements, which is slower. */
export interface LoaderConnection {
  run(sql: string): Promise<unknown>
  createAppender?(table: string, schema: string): Promise<RowAppender>
}

interface RowAppender {
  appendNull(): void
  appendBigInt(value: bigint): void
  appendDouble(value: number): void
  appendBoolean(value: boolean): void
  appendVarchar(value: string): void
  endRow(): void
  flushSync(): void
  closeSync(): void
}

export type SourceRow = Readonly<Record<string, unknown>>

export interface LoadOptions {
  /** In the order of the columns. */
  sourceColumns?: readonly { dataType?: string }[]
}

export interface LoadedTable {
  columns: { name: string; dataType: DuckDbColumnType }[]
  /**
   * The number of rows handed in, not a count taken from the table.
   */
  rowCount: number
}

interface LoadedColumn {
  name: string
  dataType: DuckDbColumnType
  read: (row: SourceRow) => unknown
}

const ROWS_PER_FLUSH = 10_000
const ROWS_PER_INSERT = 200

/** DuckDB takes names for the same that differ only in letter case. */
export const nameDuckDbColumns = (names: readonly string[]): string[] =>
  disambiguateColumnNames(
    names.map((name, index) => name.trim() || `Column_${index + 1}`),
    (name) => name.toLowerCase(),
  )

/** Servers fill such texts with spaces, and other sources wouldn't have the same text. */
const FILLED_TYPE = /^(?:n?char|character)(?:\s*\(.*\))?$/i

/** `ownName` comes first, because the new name of a renamed column may be the own name of another column. */
const createReader = (columnName: string, ownName: string, sourceType = ''): LoadedColumn['read'] => {
  // Only a row's own members count, so a column called "constructor" doesn't pick up what objects
  // inherit. A row without the member gives null.
  const read = (row: SourceRow): unknown => {
    if (Object.hasOwn(row, ownName)) return row[ownName]
    return Object.hasOwn(row, columnName) ? row[columnName] : null
  }
  if (!FILLED_TYPE.test(sourceType)) return read
  // Only spaces at the end go: " ab  " becomes " ab". The pattern is anchored at the start, so
  // CHAR(10) is trimmed and VARCHAR(10) is not.
  return (row) => {
    const value = read(row)
    return typeof value === 'string' ? value.replace(/ +$/, '') : value
  }
}

/**
 * Between the two number calls the column's type decides, not the value's: a DOUBLE column can
 * still hold a bigint, which has to be appended as a double.
 */
const appendValue = (appender: RowAppender, raw: unknown, { dataType }: LoadedColumn): void => {
  const value = toStoredValue(raw, dataType)
  if (value === null) appender.appendNull()
  else if (typeof value === 'string') appender.appendVarchar(value)
  else if (typeof value === 'boolean') appender.appendBoolean(value)
  else if (dataType === 'BIGINT') appender.appendBigInt(BigInt(value))
  else appender.appendDouble(Number(value))
}

const appendRows = async (
  appender: RowAppender,
  columns: readonly LoadedColumn[],
  rows: readonly SourceRow[],
): Promise<void> => {
  let count = 0
  await letOthersIn(rows, (row) => {
    // One value per column, in the order of the table's definition, has to be appended before the
    // row is ended.
    for (const column of columns) appendValue(appender, column.read(row), column)
    appender.endRow()
    count += 1
    // Keeps the appender from gathering all rows at once. With 25,000 rows this flushes twice, and
    // the flush after the loop writes the last 5,000.
    if (count % ROWS_PER_FLUSH === 0) appender.flushSync()
  })
  appender.flushSync()
}

/** Closing writes what is left, which fails once more after a failure: the first error tells more. */
const closeAfterFailure = (appender: RowAppender): void => {
  try {
    appender.closeSync()
  } catch {}
}

const insertRows = async (
  connection: LoaderConnection,
  table: string,
  columns: readonly LoadedColumn[],
  rows: readonly SourceRow[],
): Promise<void> => {
  const writeRow = (row: SourceRow) =>
    `(${columns.map(({ read, dataType }) => toSqlLiteral(read(row), dataType)).join(', ')})`
  // 450 rows make statements of 200, 200 and 50 rows; no rows make none.
  for (let start = 0; start < rows.length; start += ROWS_PER_INSERT) {
    const batch = rows.slice(start, start + ROWS_PER_INSERT)
    await connection.run(`INSERT INTO ${table} VALUES ${batch.map(writeRow).join(', ')}`)
  }
}

/** Creates or replaces the table. The columns take their types from the values. */
export const loadRowsIntoDuckDbTable = async (
  connection: LoaderConnection,
  tableName: string,
  columnNames: readonly string[],
  rows: readonly SourceRow[],
  { sourceColumns = [] }: LoadOptions = {},
): Promise<LoadedTable> => {
  // Checked before any statement runs, so an existing table of that name survives this error.
  if (columnNames.length === 0) {
    throw new Error(`Cannot load table "${tableName}" into DuckDB: at least one column is required.`)
  }
  const columns: LoadedColumn[] = []
  await letOthersIn([...nameDuckDbColumns(columnNames).entries()], ([index, name]) => {
    const given = columnNames[index] ?? name
    // Of several equal headings only the first reads the member of that name. With "id" twice, the
    // second column looks under its new name instead, or it would repeat the values of the first.
    const ownName = columnNames.indexOf(given) === index ? given : name
    const sourceType = sourceColumns[index]?.dataType
    const read = createReader(name, ownName, sourceType)
    // The type is inferred from what the reader returns, so it is judged on the same trimmed
    // values that are stored later.
    columns.push({ name, read, dataType: inferDuckDbType(rows.map(read), sourceType) })
  })
  const table = quoteIdent(tableName, 'duckdb')
  const definitions = columns.map(({ name, dataType }) => `${quoteIdent(name, 'duckdb')} ${dataType}`)
  // Runs without rows too, so an empty source still gives a table with its columns.
  await connection.run(`CREATE OR REPLACE TABLE ${table} (${definitions.join(', ')})`)

  if (rows.length > 0 && connection.createAppender) {
    // The appender takes the bare name, while the statements need the quoted one.
    const appender = await connection.createAppender(tableName, 'main')
    try {
      await appendRows(appender, columns, rows)
    } catch (error) {
      closeAfterFailure(appender)
      throw error
    }
    // Stands outside the try, so that a failure to close isn't answered by closing a second time.
    appender.closeSync()
  } else {
    await insertRows(connection, table, columns, rows)
  }
  return { columns: columns.map(({ name, dataType }) => ({ name, dataType })), rowCount: rows.length }
}
