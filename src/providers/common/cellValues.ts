import type { CellValue, RowValues } from '@/shared/data/cellValue'
import { describeBinary } from '@/shared/data/placeholders'

type PlainValue = null | boolean | number | string

const isPlain = (value: unknown): value is PlainValue =>
  value === null || typeof value === 'string' || Number.isFinite(value) || typeof value === 'boolean'

const copyAsJson = (value: unknown): CellValue => {
  try {
    return JSON.parse(JSON.stringify(value))
  } catch {
    return String(value)
  }
}

/** What a database client delivered, as plain JSON. */
export const normalizeCellValue = (value: unknown): CellValue => {
  if (isPlain(value)) return value
  if (value === undefined) return null
  // JSON would make null of NaN and the infinities.
  if (typeof value === 'number') return String(value)
  if (typeof value === 'bigint') {
    const number = Number(value)
    return Number.isSafeInteger(number) ? number : String(value)
  }
  if (value instanceof Date) return Number.isNaN(value.getTime()) ? String(value) : value.toISOString()
  if (value instanceof Uint8Array) return describeBinary(value.byteLength)
  return copyAsJson(value)
}

const isPlainRow = (row: Record<string, unknown>): row is Record<string, PlainValue> =>
  Object.values(row).every(isPlain)

/** Gives the row itself when nothing in it needs a change. */
export const normalizeRow = (row: Record<string, unknown>): RowValues =>
  isPlainRow(row)
    ? row
    : Object.fromEntries(Object.entries(row).map(([name, value]) => [name, normalizeCellValue(value)]))

/** Turns the values of a row into an object. The names must be unique: see `disambiguateColumnNames`. */
export const createRowReader = (columnNames: readonly string[]) => {
  // Copies of one row that has every key are quicker to fill than empty objects, and in them
  // a column called __proto__ is a key like any other.
  const emptyRow: RowValues = Object.fromEntries(columnNames.map((name) => [name, null]))
  return (values: readonly unknown[]): RowValues => {
    const row = { ...emptyRow }
    let index = 0
    for (const name of columnNames) row[name] = normalizeCellValue(values[index++])
    return row
  }
}
