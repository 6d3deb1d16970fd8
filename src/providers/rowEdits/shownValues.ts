import { GEOMETRY_TYPES, writeGeometry } from '@/providers/common/mysqlGeometry'
import type { CellValue } from '@/shared/data/cellValue'
import { readDateText } from '@/shared/data/dateText'
import type { CatalogColumn } from '@/shared/data/schemaCatalog'
import { writeMysqlInstant } from '@/shared/sql/mysqlValues'
import { findColumn } from './columnValues'

const DATE_TYPE = /^(date|datetime2?|smalldatetime|datetimeoffset|timestamp)\b/i

/** The day and the time of a date with the mark of UTC, where the value belongs to a column of dates. */
export const readShownDate = (
  value: CellValue | undefined,
  columnName = '',
  columns: readonly CatalogColumn[] = [],
): { day: string; time: string; column: CatalogColumn } | undefined => {
  const date = typeof value === 'string' && value.endsWith('Z') ? readDateText(value) : undefined
  const column = date && findColumn(columns, columnName)
  return column && DATE_TYPE.test(column.dataType) ? { ...date, column } : undefined
}

/**
 * For MySQL and SQL Server, which refuse dates with the mark of UTC that the results show. Digits in quotes
 * are no numbers for MySQL's bit columns: it would store the character code, 53 for '5'.
 */
export const toServerValue = (
  value: CellValue,
  columnName = '',
  columns: readonly CatalogColumn[] = [],
): CellValue => {
  const date = readShownDate(value, columnName, columns)
  if (date) return `${date.day}T${date.time}`
  const isDigits =
    typeof value === 'string' && /^\s*\d+\s*$/.test(value) && Number.isSafeInteger(Number(value))
  return isDigits && /^bit\b/i.test(findColumn(columns, columnName)?.dataType ?? '') ? Number(value) : value
}

/** MySQL accepts these only inside the statement: bits beyond a number's precision, shapes, and instants. */
export const writeMysqlExpression = (
  value: CellValue | undefined,
  columnName = '',
  columns: readonly CatalogColumn[] = [],
): string | undefined => {
  if (typeof value !== 'string') return undefined
  const type = findColumn(columns, columnName)?.dataType.toLowerCase().replace(/\W.*/, '') ?? ''
  if (type === 'timestamp') return writeMysqlInstant(value)
  if (type === 'bit') return /^\d{16,20}$/.test(value) ? value : undefined
  return GEOMETRY_TYPES.includes(type) ? writeGeometry(value) : undefined
}
