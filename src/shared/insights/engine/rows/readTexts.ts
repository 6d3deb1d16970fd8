import type { RowValues } from '@/shared/data/cellValue'
import type { ResultSet } from '@/shared/data/queryResult'
import { readDollars } from '@/shared/data/readDollars'
import { createWrittenDayReader } from '@/shared/insights/engine/values/writtenDays'
import type { InsightFilter } from '@/shared/insights/insightFilter'

type TextReader = (text: string) => string | number | null

/** By column. Rows travel without their columns, but a filter has to be read as its cells were. */
const readersOfRows = new WeakMap<RowValues, ReadonlyMap<string, TextReader>>()

/** PostgreSQL's money comes as a text, which can't be added up; a text column may hold days as people write them. */
export const readTexts = ({ columns, rows }: ResultSet): RowValues[] => {
  const readers = new Map<string, TextReader>()
  for (const { name, dataType } of columns) {
    const read = dataType === 'money' ? readDollars : createWrittenDayReader(rows, name)
    if (read) readers.set(name, read)
  }
  if (readers.size === 0) return rows
  return rows.map((row) => {
    const readRow = { ...row }
    for (const [name, read] of readers) {
      const cell = row[name]
      if (typeof cell === 'string') readRow[name] = read(cell) ?? cell
    }
    readersOfRows.set(readRow, readers)
    return readRow
  })
}

/** Stored records may name a value as it is written at the source, such as "13/03/2024": reads it as the column's cells. */
export const storedValueReader = (
  row: RowValues | undefined,
  field: string,
): (<Value>(value: Value) => Value | string | number) => {
  const read = row && readersOfRows.get(row)?.get(field)
  return (value) => (read && typeof value === 'string' ? read(value) : null) ?? value
}

export const readOperands = (filter: InsightFilter, row: RowValues): InsightFilter => {
  const read = storedValueReader(row, filter.field)
  const { values, min, max } = filter
  return { ...filter, values: values?.map(read), min: read(min), max: read(max) }
}
