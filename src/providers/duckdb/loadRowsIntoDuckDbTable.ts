import { letOthersIn } from '@/providers/common/letOthersIn'
import { readDateText } from '@/shared/data/dateText'
import { quoteIdent } from '@/shared/sql/quoting'
import { type DuckDbColumnType, inferDuckDbType } from './columnTypes'
import { nameDuckDbColumns } from './nameDuckDbColumns'
import { type NormalizedCell, normalizeCellForDuckDb, type SourceValue } from './normalizeCellForDuckDb'
import { parseBigIntString, parseDoubleString } from './numberTexts'

/** The value as its column keeps it. What doesn't fit becomes null. */
const toStoredValue = (raw: SourceValue, type: DuckDbColumnType): NormalizedCell => {
  const value = normalizeCellForDuckDb(raw)
  if (value === null) return null
  switch (type) {
    case 'VARCHAR':
      return String(value)
    case 'BOOLEAN':
      return typeof value === 'boolean' ? value : null
    case 'BIGINT':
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
  }
}

/** What the loader needs of a connection. */
export interface LoaderConnection {
  run(sql: string): Promise<unknown>
  createAppender(table: string, schema: string): Promise<RowAppender>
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

export interface SourceColumn {
  name: string
  /** As the source declares it. */
  dataType?: string
}

/** Values by the names of their columns. */
export type SourceRow = Readonly<Record<string, SourceValue>>

interface LoadedColumn {
  name: string
  dataType: DuckDbColumnType
  read: (row: SourceRow) => SourceValue
}

const ROWS_PER_FLUSH = 10_000

const appendValue = (appender: RowAppender, row: SourceRow, { read, dataType }: LoadedColumn): void => {
  const value = toStoredValue(read(row), dataType)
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
    for (const column of columns) appendValue(appender, row, column)
    appender.endRow()
    count += 1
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

/** Creates or replaces the table. The columns take their types from the values, and are returned. */
export const loadRowsIntoDuckDbTable = async (
  connection: LoaderConnection,
  tableName: string,
  sourceColumns: readonly SourceColumn[],
  rows: readonly SourceRow[],
): Promise<Omit<LoadedColumn, 'read'>[]> => {
  if (sourceColumns.length === 0) {
    throw new Error(`Cannot load table "${tableName}" into DuckDB: at least one column is required.`)
  }
  const names = nameDuckDbColumns(sourceColumns.map(({ name }) => name))
  const columns: LoadedColumn[] = []
  await letOthersIn(sourceColumns.entries(), ([index, { name, dataType }]) => {
    const read = (row: SourceRow) => (Object.hasOwn(row, name) ? row[name] : null)
    columns.push({ name: names[index] ?? name, dataType: inferDuckDbType(rows.map(read), dataType), read })
  })
  const table = quoteIdent(tableName, 'duckdb')
  const definitions = columns.map(({ name, dataType }) => `${quoteIdent(name, 'duckdb')} ${dataType}`)
  await connection.run(`CREATE OR REPLACE TABLE ${table} (${definitions.join(', ')})`)

  const appender = await connection.createAppender(tableName, 'main')
  try {
    await appendRows(appender, columns, rows)
  } catch (error) {
    closeAfterFailure(appender)
    throw error
  }
  appender.closeSync()
  return columns.map(({ name, dataType }) => ({ name, dataType }))
}
