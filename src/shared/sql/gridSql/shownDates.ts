import { readDateText } from '@/shared/data/dateText'
import type { SqlDialect } from '@/shared/data/sqlDialect'
import { isDateSqlType } from '@/shared/grid/numbers/sqlTypes'
import { writeMysqlInstant } from '@/shared/sql/mysqlValues'

const ZONED_SQL_TYPE_RE = /with (local )?time zone|timestamptz|datetimeoffset/i

/** Oracle's dates have a time. */
const isDay = (dataType: string, dialect: SqlDialect): boolean =>
  /^date$/i.test(dataType) && dialect !== 'oracle'

/** SQLite's dates are texts or numbers, and SQL Server's timestamp is a row's version. */
export const holdsDates = (dataType: string, dialect: SqlDialect): boolean =>
  isDateSqlType(dataType) && dialect !== 'sqlite' && !(dialect === 'tsql' && /^timestamp/i.test(dataType))

/** An instant, which MySQL reads and writes by the session's clock. */
const isMysqlInstant = (dataType: string, dialect: SqlDialect): boolean =>
  dialect === 'mysql' && /^timestamp/i.test(dataType)

/** Whether it is shown in UTC, wherever the server stands. */
export const isInstant = (dataType: string, dialect: SqlDialect): boolean =>
  dialect !== 'sqlite' && (isMysqlInstant(dataType, dialect) || ZONED_SQL_TYPE_RE.test(dataType))

export const inUtc = (column: string, dataType: string, dialect: SqlDialect): string => {
  if (!isInstant(dataType, dialect)) return column
  return dialect === 'mysql' ? `CONVERT_TZ(${column}, @@time_zone, '+00:00')` : `${column} AT TIME ZONE 'UTC'`
}

/**
 * A date as the grid's cells show it: a day alone, or a moment in UTC with a T, at least three decimals and a
 * Z. No server writes moments like this by itself.
 */
export const asShownDate = (column: string, dataType: string, dialect: SqlDialect): string => {
  const time = inUtc(column, dataType, dialect)
  const trimmed = (text: string) => `REGEXP_REPLACE(${text}, '0{0,3}Z', 'Z')`
  const day = isDay(dataType, dialect)
  switch (dialect) {
    case 'postgres':
      return day
        ? `TO_CHAR(${column}, 'YYYY-MM-DD')`
        : trimmed(`TO_CHAR(${time}, 'YYYY-MM-DD"T"HH24:MI:SS.US"Z"')`)
    case 'duckdb':
      return day ? `CAST(${column} AS TEXT)` : trimmed(`STRFTIME(${time}, '%Y-%m-%dT%H:%M:%S.%fZ')`)
    case 'mysql':
      return day ? `CAST(${column} AS CHAR)` : trimmed(`DATE_FORMAT(${time}, '%Y-%m-%dT%H:%i:%s.%fZ')`)
    case 'oracle':
      return `TO_CHAR(CAST(${time} AS TIMESTAMP), 'YYYY-MM-DD"T"HH24:MI:SS.FF3"Z"')`
    default:
      return `FORMAT(${time}, '${day ? 'yyyy-MM-dd' : 'yyyy-MM-ddTHH:mm:ss.fffZ'}', 'en-US')`
  }
}

/** The literal for a date in a filter; nothing for a text that is no date. */
export const writeDate = (text: string, dataType: string, dialect: SqlDialect): string | undefined => {
  const date = readDateText(text)
  if (!date) return undefined
  const { day, time } = date
  if (isDay(dataType, dialect)) return /^[0:.]+$/.test(time) ? `'${day}'` : undefined
  if (isMysqlInstant(dataType, dialect)) return writeMysqlInstant(text)
  const zone = ZONED_SQL_TYPE_RE.test(dataType) ? '+00:00' : ''
  switch (dialect) {
    case 'oracle':
      return `TIMESTAMP '${day} ${time}${zone && ` ${zone}`}'`
    case 'tsql':
      return `'${day}T${time}${zone}'`
    default:
      return `'${day} ${time}${zone}'`
  }
}

/** Whether the text is a part of a day, which the server's own text of a date in UTC has in the same form. */
export const isPlainDaySearch = (text: string, dialect: SqlDialect): boolean =>
  /^\d*-[\d-]*$/.test(text) && dialect !== 'tsql' && dialect !== 'oracle'
