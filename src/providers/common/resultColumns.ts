import type { RowValues } from '@/shared/data/cellValue'
import type { ResultColumn } from '@/shared/data/queryResult'

export { disambiguateColumnNames } from '@/shared/data/disambiguateColumnNames'

const describeValue = (value: unknown): string => {
  if (typeof value === 'number') return Number.isInteger(value) ? 'INTEGER' : 'REAL'
  if (typeof value === 'boolean') return 'BOOLEAN'
  return typeof value === 'string' ? 'VARCHAR' : 'TEXT'
}

/** For clients that report no columns: the keys of the first row, typed by their first values. */
export const inferColumnsFromRows = (rows: readonly RowValues[]): ResultColumn[] =>
  Object.keys(rows[0] ?? {}).map((name) => {
    const example = rows.find((row) => Object.hasOwn(row, name) && row[name] !== null)
    return { name, dataType: describeValue(example?.[name]), nullable: true }
  })
