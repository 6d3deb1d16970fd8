import type { Column, Value } from 'mdb-reader'
import { toShortestReal } from '@/providers/common/toShortestReal'
import type { SourceTable } from '@/providers/duckdb/sourceTable'
import { openAccessFile } from './openAccessFile'

/** As many digits as a number keeps exactly. */
const EXACT_DIGITS = 15

/** The reader gives money and decimals as text, with which nobody can calculate. */
const readDecimal = (value: Value): Value => {
  if (typeof value !== 'string') return value
  const digits = value.replace(/[-.]/g, '').replace(/^0+/, '')
  return digits.length <= EXACT_DIGITS ? Number(value) : value
}

/** From 2024.01.15 10:30:00.123456700 */
const readExtendedDate = (value: Value): Value =>
  typeof value === 'string'
    ? value.replace(/^(\d+)\.(\d\d)\.(\d\d) ([\d:]+)\.(\d{3})(\d*?)0*$/, '$1-$2-$3T$4.$5$6Z')
    : value

const CELL_READERS = new Map<Column['type'], (value: Value) => Value>([
  ['currency', readDecimal],
  ['numeric', readDecimal],
  ['float', (value) => (typeof value === 'number' ? toShortestReal(value) : value)],
  ['datetimextended', readExtendedDate],
])

export async function* readAccessTables(path: string): AsyncGenerator<SourceTable> {
  const { tableNames, readTable } = await openAccessFile(path)
  for (const name of tableNames) {
    const { columns, rows } = readTable(name)
    if (columns.length === 0) continue
    for (const column of columns) {
      const read = CELL_READERS.get(column.type)
      if (read) for (const row of rows) row[column.name] = read(row[column.name] ?? null)
    }
    yield { name, columnNames: columns.map((column) => column.name), rows }
  }
}
