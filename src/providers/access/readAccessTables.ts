import type { Value } from 'mdb-reader'
import { toShortestReal } from '@/providers/common/toShortestReal'
import type { SourceTable } from '@/providers/duckdb/sourceTable'
import { toDayText } from '@/shared/data/dateText'
import { toExactNumber } from '@/shared/data/exactNumber'
import { MULTI_VALUE } from '@/shared/data/placeholders'
import { type AccessColumn, openAccessFile } from './openAccessFile'
import { mendEarlyDate, readCalculatedValue, readStoredValue, TYPES } from './storedValues'

type CellReader = (value: Value) => Value

/** Money and decimals come as text, with which nobody can calculate. */
const readDecimal: CellReader = (value) =>
  typeof value === 'string' ? (toExactNumber(value) ?? value) : value
const readSingle: CellReader = (value) => (typeof value === 'number' ? toShortestReal(value) : value)
/** Where every value is midnight, the column holds days. */
const readDate: CellReader = (value) =>
  value instanceof Date && !Number.isNaN(value.getTime())
    ? toDayText(mendEarlyDate(value).toISOString())
    : value

/** By the reader's name of a type, and by the file's code. */
const CELL_READERS = new Map<AccessColumn['type'] | number, CellReader>([
  ['currency', readDecimal],
  ['numeric', readDecimal],
  ['float', readSingle],
  ['datetime', readDate],
  [TYPES.currency, readDecimal],
  [TYPES.decimal, readDecimal],
  [TYPES.single, readSingle],
  [TYPES.dateTime, readDate],
  [TYPES.multiValue, () => MULTI_VALUE],
])

const findCellReader = ({ type, bytesOf }: AccessColumn): CellReader | undefined => {
  if (!bytesOf) return CELL_READERS.get(type)
  const readBytes = bytesOf.isCalculated ? readCalculatedValue : readStoredValue
  const finish = CELL_READERS.get(bytesOf.type) ?? ((value) => value)
  return (value) => (Buffer.isBuffer(value) ? finish(readBytes(value, bytesOf.type)) : value)
}

const holdsDates = ({ type, bytesOf }: AccessColumn): boolean =>
  type === 'datetime' || bytesOf?.type === TYPES.dateTime

export async function* readAccessTables(path: string): AsyncGenerator<SourceTable> {
  const { tableNames, readTable } = await openAccessFile(path)
  for (const name of tableNames) {
    const { columns, rows } = readTable(name)
    if (columns.length === 0) continue
    for (const column of columns) {
      const read = findCellReader(column)
      if (read) for (const row of rows) row[column.name] = read(row[column.name] ?? null)
    }
    const sourceColumns = columns.map((column) => (holdsDates(column) ? { dataType: 'datetime' } : {}))
    yield { name, columnNames: columns.map((column) => column.name), sourceColumns, rows }
  }
}
