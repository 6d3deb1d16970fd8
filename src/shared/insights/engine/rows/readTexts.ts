import type { RowValues } from '@/shared/data/cellValue'
import type { ResultSet } from '@/shared/data/queryResult'
import { readDollars } from '@/shared/data/readDollars'
import { cellReader } from '@/shared/grid/rows/cellText'
import { isBlank } from '@/shared/insights/engine/values/cells'
import { createWrittenDayReader, isWrittenDay } from '@/shared/insights/engine/values/writtenDays'
import type { InsightFilter } from '@/shared/insights/insightFilter'

type TextReader = (text: string) => string | number | null

/** The readers of a row's columns, by name. A filter's values have to be read like the cells. */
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

/** Texts that begin like this sort by day, in a database too. */
export const ISO_DAY_RE = /^\d{4}-\d\d-\d\d/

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
