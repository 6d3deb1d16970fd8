import type { SqlDialect } from '@/shared/data/sqlDialect'
import { isNumericSqlType } from '@/shared/grid/numbers/sqlTypes'
import { parseColumnFilter } from '@/shared/grid/rows/columnFilter'
import { formatContainsPattern } from '@/shared/sql/formatContainsPattern'
import { formatSqlStringLiteral } from '@/shared/sql/literals'

/** By name, or by the number that PostgreSQL gives to its own text types. */
const TEXT_SQL_TYPE_RE =
  /^("?char"?|character|varchar|character varying|bpchar|text|string|name|citext|25|1043|1042|19|18)(\s*\(\d+\))?$/i

/** ILIKE takes nothing but text. A column of unknown type is left as it is. */
const asText = (column: string, dataType: string): string =>
  dataType.trim() === '' || TEXT_SQL_TYPE_RE.test(dataType.trim()) ? column : `CAST(${column} AS TEXT)`

const DATE_SQL_TYPE_RE = /^(date|(small)?datetime\w*|timestamp\w*)\b/i
const ZONED_SQL_TYPE_RE = /with time zone|timestamptz|datetimeoffset/i

/** A date as the grid's cells show it, which no server writes so: in UTC, with a T, three decimals or more, and a Z. */
const asShownDate = (column: string, dataType: string, dialect: SqlDialect): string | undefined => {
  const inUtc = ZONED_SQL_TYPE_RE.test(dataType) ? `${column} AT TIME ZONE 'UTC'` : column
  const trimmed = (text: string) => `REGEXP_REPLACE(${text}, '0{0,3}Z', 'Z')`
  switch (dialect) {
    case 'postgres':
      return trimmed(`TO_CHAR(${inUtc}, 'YYYY-MM-DD"T"HH24:MI:SS.US"Z"')`)
    case 'duckdb':
      return trimmed(`STRFTIME(${inUtc}, '%Y-%m-%dT%H:%M:%S.%fZ')`)
    case 'mysql':
      return trimmed(`DATE_FORMAT(${column}, '%Y-%m-%dT%H:%i:%s.%fZ')`)
    case 'oracle':
      return `TO_CHAR(CAST(${inUtc} AS TIMESTAMP), 'YYYY-MM-DD"T"HH24:MI:SS.FF3"Z"')`
    case 'tsql':
      // Its timestamp is a row's version.
      return /^timestamp/i.test(dataType)
        ? undefined
        : `FORMAT(${inUtc}, 'yyyy-MM-ddTHH:mm:ss.fffZ', 'en-US')`
    case 'sqlite':
      return undefined
  }
}

/** A part of the day stands in the server's own text too, where that begins with the year and has no zone. */
const isPlainDaySearch = (text: string, dataType: string, dialect: SqlDialect): boolean =>
  /^\d*-[\d-]*$/.test(text) && !ZONED_SQL_TYPE_RE.test(dataType) && dialect !== 'tsql' && dialect !== 'oracle'

/** The condition that a column holds a text, in any letter case. */
export const buildSearchPredicate = (
  column: string,
  text: string,
  dataType: string,
  dialect: SqlDialect,
): string => {
  const pattern = formatContainsPattern(text.trim(), dialect)
  // Other texts are in no date, however it is written.
  const mayBeInDate = DATE_SQL_TYPE_RE.test(dataType) && /^[\d:.TZ%_ -]+$/i.test(text)
  const shownDate =
    mayBeInDate && !isPlainDaySearch(text.trim(), dataType, dialect) && asShownDate(column, dataType, dialect)
  if (shownDate) return `${shownDate} LIKE ${pattern.toUpperCase()}`
  switch (dialect) {
    case 'postgres':
    case 'duckdb':
      return `${asText(column, dataType)} ILIKE ${pattern}`
    case 'oracle':
      return `LOWER(${isNumericSqlType(dataType) ? `TO_CHAR(${column})` : column}) LIKE LOWER(${pattern})`
    default:
      return `${column} LIKE ${pattern}`
  }
}

/** The condition of a column's filter text; nothing for blank text. */
export const buildColumnFilterPredicate = (
  column: string,
  filterText: string,
  dataType: string,
  dialect: SqlDialect,
): string | undefined => {
  const rule = parseColumnFilter(filterText)
  switch (rule.kind) {
    case 'none':
      return undefined
    case 'empty':
      return `${column} IS NULL`
    case 'filled':
      return `${column} IS NOT NULL`
    case 'search':
      return buildSearchPredicate(column, rule.text, dataType, dialect)
    case 'comparison': {
      const { operator, operand } = rule
      const text = formatSqlStringLiteral(operand, dialect)
      const isOrdered = /^[<>]=?$/.test(operator)
      const isNumber = /^-?\d+(\.\d+)?$/.test(operand)
      if (isNumber && (isNumericSqlType(dataType) || isOrdered)) return `${column} ${operator} ${operand}`
      // SQLite doesn't type what is computed: it may hold the number or its text, and neither equals the other.
      if (isNumber && dialect === 'sqlite' && String(Number(operand)) === operand)
        return `${column} ${operator === '=' ? 'IN' : 'NOT IN'} (${operand}, ${text})`
      return `${column} ${operator} ${text}`
    }
  }
}
