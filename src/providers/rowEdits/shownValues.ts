import { GEOMETRY_TYPES, writeGeometry } from '@/providers/common/mysqlGeometry'
import { writeInfinity } from '@/providers/sqlite/infinities'
import type { CellValue } from '@/shared/data/cellValue'
import { readDateText } from '@/shared/data/dateText'
import type { CatalogColumn } from '@/shared/data/schemaCatalog'
import type { SqlDialect } from '@/shared/data/sqlDialect'
import { writeMysqlInstant } from '@/shared/sql/mysqlValues'
import { findColumn } from './columnValues'

const DATE_TYPE = /^(date|datetime2?|smalldatetime|datetimeoffset|timestamp)\b/i

/**
 * The day and the time of a date, where the value belongs to a column of dates. Only a column of days takes a plain day
 * everywhere: SQL Server may read 2024-04-01 as 4 January.
 */
export const readShownDate = (
  value: CellValue | undefined,
  columnName = '',
  columns: readonly CatalogColumn[] = [],
): { day: string; time: string; column: CatalogColumn } | undefined => {
  const date = typeof value === 'string' ? readDateText(value) : undefined
  const column = date && findColumn(columns, columnName)
  const isPlainDay = column?.dataType === 'date' && value === date?.day
  return column && !isPlainDay && DATE_TYPE.test(column.dataType) ? { ...date, column } : undefined
}

/**
 * For the engines that don't take every value as the results show it. MySQL and SQL Server refuse dates with the mark of
 * UTC. Digits in quotes are no numbers for MySQL's bit columns: it would store the character code, 53 for '5'.
 */
export const toServerValue = (
  value: CellValue,
  dialect: SqlDialect,
  columnName = '',
  columns: readonly CatalogColumn[] = [],
): CellValue => {
  const type = findColumn(columns, columnName)?.dataType
  if (dialect === 'sqlite') return writeInfinity(value, type) ?? value
  if (dialect !== 'mysql' && dialect !== 'tsql') return value
  const date = readShownDate(value, columnName, columns)
  if (date) return `${date.day}T${date.time}`
  const isDigits =
    typeof value === 'string' && /^\s*\d+\s*$/.test(value) && Number.isSafeInteger(Number(value))
  return isDigits && /^bit\b/i.test(type ?? '') ? Number(value) : value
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
