import sql, { type IColumnMetadata, type IRecordSet, type IResult } from 'mssql'

/** The client's dates hold only milliseconds. It keeps the rest beside them, in seconds. */
const readRest = (date: Date): string => {
  const rest = 'nanosecondsDelta' in date ? Number(date.nanosecondsDelta) : 0
  return String(Math.round(rest * 1e7)).padStart(4, '0')
}

const readDay = (value: unknown): unknown =>
  value instanceof Date ? value.toISOString().slice(0, 10) : value

/** All digits of the fraction stay: a key without the last ones would find no row. */
const readDate = (value: unknown): unknown => {
  if (!(value instanceof Date)) return value
  const rest = readRest(value).replace(/0+$/, '')
  return value.toISOString().replace('Z', `${rest}Z`)
}

const readTime = (value: unknown): unknown =>
  value instanceof Date
    ? `${value.toISOString().slice(11, -1)}${readRest(value)}`.replace(/\.?0+$/, '')
    : value

const readBigint = (value: unknown): unknown => (typeof value === 'string' ? BigInt(value) : value)

/** By type name, for values that the client returns in another form than the results show. */
const COLUMN_READERS = new Map([
  ['bigint', readBigint],
  ['date', readDay],
  ['datetime2', readDate],
  ['datetimeoffset', readDate],
  ['time', readTime],
])

export interface ServerAnswer {
  recordSets: RecordSet[]
  /** The counts that the server reported, those of triggers among them. */
  rowsAffected: number[]
}

export interface RecordSet {
  columns: ServerColumn[]
  rows: unknown[][]
}

export interface ServerColumn {
  name: string
  /** As the catalog has it; absent for a column without a type. */
  dataType?: string
  nullable: boolean
  isIdentity: boolean
}

const typeNames = new Map<unknown, string>(
  Object.entries(sql.TYPES).map(([name, type]) => [
    type,
    name === 'Variant' ? 'sql_variant' : name.toLowerCase(),
  ]),
)

export const readColumns = (columns: IColumnMetadata): ServerColumn[] =>
  Object.values(columns).map(({ name, type, udt, nullable, identity }) => ({
    name,
    dataType: udt?.name ?? typeNames.get(type),
    nullable,
    isIdentity: identity,
  }))

export const createValueReader = (columns: ServerColumn[]): ((row: object) => unknown[]) => {
  const readers = columns.map(({ dataType }) => COLUMN_READERS.get(dataType ?? ''))
  // The client joins the pieces of a JSON or XML result, and returns that row as an object.
  return (row) => Object.values(row).map((value, index) => readers[index]?.(value) ?? value)
}

const readRecordSet = (records: IRecordSet<object>): RecordSet => {
  const columns = readColumns(records.columns)
  return { columns, rows: Array.from(records, createValueReader(columns)) }
}

export const readAnswer = ({ recordsets, rowsAffected }: IResult<object>): ServerAnswer => ({
  recordSets: Array.from(recordsets, readRecordSet),
  rowsAffected,
})
