import { type ColumnFormat, readDay, readNumber } from '@/shared/columns/columnFormat'
import { judgeColumns } from '@/shared/columns/judgeColumns'
import type { RowValues } from '@/shared/data/cellValue'
import type { ResultColumn, ResultSet } from '@/shared/data/queryResult'
import { readDollars } from '@/shared/data/readDollars'
import { isNumericSqlType } from '@/shared/grid/numbers/sqlTypes'
import { cellReader } from '@/shared/grid/rows/cellText'
import { isBlank } from '@/shared/insights/engine/values/cells'
import { toFiniteNumber } from '@/shared/insights/engine/values/toFiniteNumber'
import { createWrittenDayReader, ISO_DAY_RE, isWrittenDay } from '@/shared/insights/engine/values/writtenDays'
import type { InsightFilter } from '@/shared/insights/insightFilter'

type TextReader = (text: string) => string | number | null

/** So many digits survive in a double. */
const SAFE_DIGITS = 15

/** The readers of a row's columns, by name. A filter's values have to be read like the cells. */
const readersOfRows = new WeakMap<RowValues, ReadonlyMap<string, TextReader>>()

/** A database's exact number, unless a double would lose some of its digits. */
const readExactNumber = (text: string): number | null =>
  text.replace(/\D/g, '').length <= SAFE_DIGITS ? toFiniteNumber(text) : null

const findReader = (
  rows: RowValues[],
  column: ResultColumn,
  format?: ColumnFormat,
): TextReader | undefined => {
  if (column.dataType === 'money') return readDollars
  if (isNumericSqlType(column.dataType)) return readExactNumber
  const layout = format?.type === 'date' ? format.layout : undefined
  if (layout) return (text) => readDay(text, layout)
  if (format?.type !== 'number') return createWrittenDayReader(rows, column.name)
  return (text) => (text.length <= SAFE_DIGITS ? readNumber(text, format) : null)
}

/**
 * Gives a result's texts the type that their whole column has: exact numbers come as texts, and a text column may hold
 * amounts or days as people write them. What is a text after this is no number, whatever it looks like.
 */
export const readTexts = ({ columns, rows }: ResultSet): RowValues[] => {
  const texts = columns.map(({ name, dataType, isText }) =>
    isText || isNumericSqlType(dataType)
      ? []
      : rows.map(cellReader(name)).filter((cell) => typeof cell === 'string'),
  )
  const formats = judgeColumns(texts)
  const readers = new Map<string, TextReader>()
  for (const [place, column] of columns.entries()) {
    const read = findReader(rows, column, formats[place])
    if (read) readers.set(column.name, read)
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

/** Judged by the column's first filled cell. */
export const holdsIsoDays = (rows: RowValues[], field: string): boolean => {
  const read = cellReader(field)
  const row = rows.find((row) => !isBlank(read(row)))
  return row !== undefined && ISO_DAY_RE.test(String(read(row)))
}

/**
 * Reads the values of a stored record, such as "13/03/2024", in the same way as the column's cells. If the
 * cells are true dates, the values themselves have to show whether the day or the month comes first.
 */
export const storedValueReader = (
  rows: RowValues[],
  field: string,
  values: unknown[],
): (<Value>(value: Value) => Value | string | number) => {
  const ownReader = rows[0] && readersOfRows.get(rows[0])?.get(field)
  const days = values.filter(isWrittenDay).map((day) => ({ day }))
  const read = ownReader ?? (holdsIsoDays(rows, field) ? createWrittenDayReader(days, 'day') : undefined)
  return (value) => (read && typeof value === 'string' ? read(value) : null) ?? value
}

/** Says so if a filter names a day of two meanings, such as "05/03/2024", and the column's true dates don't help. */
export const describeUnclearDay = (
  rows: RowValues[],
  field: string,
  values: unknown[],
): string | undefined => {
  if (!values.some(isWrittenDay) || !holdsIsoDays(rows, field)) return undefined
  const unclear = values.map(storedValueReader(rows, field, values)).find(isWrittenDay)
  if (unclear === undefined || rows.map(cellReader(field)).includes(unclear)) return undefined
  return `"${unclear}" can be two days (filter on "${field}")`
}

/** The first such problem among the filters, which then keep no row. */
export const findFilterProblem = (rows: RowValues[], filters: InsightFilter[]): string | undefined =>
  filters
    .filter(({ enabled }) => enabled)
    .map(({ field, values = [], min, max }) => describeUnclearDay(rows, field, [...values, min, max]))
    .find(Boolean)

export const readOperands = (filter: InsightFilter, rows: RowValues[]): InsightFilter => {
  const { field, values = [], min, max } = filter
  const read = storedValueReader(rows, field, [...values, min, max])
  return { ...filter, values: filter.values?.map(read), min: read(min), max: read(max) }
}
