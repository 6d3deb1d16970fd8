import type { Comparison } from '@/shared/comparison'
import { readDateText } from '@/shared/data/dateText'
import type { SqlDialect } from '@/shared/data/sqlDialect'
import { isNumericSqlType, isTextSqlType } from '@/shared/grid/numbers/sqlTypes'
import { parseColumnFilter } from '@/shared/grid/rows/columnFilter'
import { asComparable, isComparedAsText } from '@/shared/sql/comparableColumn'
import { formatContainsPattern } from '@/shared/sql/formatContainsPattern'
import { formatSqlStringLiteral } from '@/shared/sql/literals'
import { writeShownFloat } from '@/shared/sql/mysqlValues'
import { asShownDate, holdsDates, inUtc, isPlainDaySearch, writeDate } from './shownDates'

/** ILIKE takes nothing but text. A column of unknown type is left as it is. */
const asText = (column: string, dataType: string): string =>
  dataType.trim() === '' || isTextSqlType(dataType) ? column : `CAST(${column} AS TEXT)`

/** Whether the cells of such a column may hold the text. */
const mayBeInDate = (text: string, dataType: string, dialect: SqlDialect): boolean =>
  holdsDates(dataType, dialect) && /^[\d:.TZ%_ -]+$/i.test(text)

/** As the cells show a bit column, which these servers would search as bytes, or as 0 and 1. */
const SHOWN_BITS: Partial<Record<SqlDialect, (column: string) => string>> = {
  mysql: (column) => `${column} + 0`,
  tsql: (column) => `CASE ${column} WHEN 1 THEN 'true' WHEN 0 THEN 'false' END`,
}

/** With as many decimals as amounts get beside rates. Their cells have none of the zeros behind cents. */
const FILLED_DECIMAL_RE = /^decimal\(\d+,([6-9]|\d\d)\)$/i

/** The condition that a column holds a text, in any letter case. */
export const buildSearchPredicate = (
  column: string,
  text: string,
  dataType: string,
  dialect: SqlDialect,
): string => {
  const pattern = formatContainsPattern(text.trim(), dialect)
  if (mayBeInDate(text, dataType, dialect)) {
    if (!isPlainDaySearch(text.trim(), dialect))
      return `${asShownDate(column, dataType, dialect)} LIKE ${pattern.toUpperCase()}`
    column = inUtc(column, dataType, dialect)
  }
  if (/^bit\b/i.test(dataType)) column = SHOWN_BITS[dialect]?.(column) ?? column
  switch (dialect) {
    case 'postgres':
    case 'duckdb': {
      const shown = asText(column, dataType)
      const isFilled = dialect === 'duckdb' && FILLED_DECIMAL_RE.test(dataType)
      return `${isFilled ? `REGEXP_REPLACE(${shown}, '([.]\\d\\d\\d*?)0+$', '\\1')` : shown} ILIKE ${pattern}`
    }
    case 'oracle':
      return `LOWER(${isNumericSqlType(dataType) ? `TO_CHAR(${column})` : column}) LIKE LOWER(${pattern})`
    case 'tsql':
      return `${/^xml$/i.test(dataType) ? asComparable(column, dataType, dialect) : column} LIKE ${pattern}`
    default:
      return `${column} LIKE ${pattern}`
  }
}

const NUMBER_PATTERN = "'^ *-?[0-9]+[.]?[0-9]* *$'"

/** The number that a text holds; NULL for any other text. */
const NUMBER_IN_TEXT: Record<SqlDialect, (column: string) => string> = {
  postgres: (column) => `CAST(SUBSTRING(${column} FROM ${NUMBER_PATTERN}) AS NUMERIC)`,
  mysql: (column) => `IF(${column} REGEXP ${NUMBER_PATTERN}, ${column} + 0, NULL)`,
  // Beside a REAL a text that is a number is one, and any other is greater than all numbers.
  sqlite: (column) => `IIF(${column} < CAST(9e999 AS REAL), ${column} + 0, NULL)`,
  duckdb: (column) => `TRY_CAST(${column} AS DOUBLE)`,
  tsql: (column) => `TRY_CAST(NULLIF(${column}, '') AS FLOAT)`,
  oracle: (column) => `TO_NUMBER(${column} DEFAULT NULL ON CONVERSION ERROR)`,
}

/** As in the grid, 10 is more than 9 also where they are texts. */
const writeTextOrder = (
  column: string,
  operator: Comparison,
  operand: string,
  dialect: SqlDialect,
): string => {
  const number = NUMBER_IN_TEXT[dialect](column)
  const asNumber = `${number} ${operator} ${operand}`
  const asText = `${column} ${operator} '${operand}'`
  // These two can't take a condition for a value.
  return dialect === 'tsql' || dialect === 'oracle'
    ? `(${asNumber} OR ${number} IS NULL AND ${asText})`
    : `COALESCE(${asNumber}, ${asText})`
}

const writeComparison = (
  column: string,
  operator: Comparison,
  operand: string,
  dataType: string,
  dialect: SqlDialect,
): string => {
  const text = formatSqlStringLiteral(operand, dialect)
  const date = holdsDates(dataType, dialect) && writeDate(operand, dataType, dialect)
  if (date) return `${column} ${operator} ${date}`
  // Servers refuse "2026-12", or take it for any date.
  if (mayBeInDate(operand, dataType, dialect))
    return `${asShownDate(column, dataType, dialect)} ${operator} ${text.toUpperCase()}`
  const isOrdered = /^[<>]=?$/.test(operator)
  const isNumber = /^-?\d+(\.\d+)?(e[+-]?\d+)?$/i.test(operand)
  const isCast = isComparedAsText(dataType, dialect)
  const comparable = asComparable(column, dataType, dialect)
  if (isOrdered && (isCast || isTextSqlType(dataType))) {
    if (isNumber) return writeTextOrder(comparable, operator, operand, dialect)
    // In the grid "Cust" comes behind "b". Texts without letters, such as days, need no other form.
    const lower = operand.toLowerCase()
    if (lower !== operand.toUpperCase() && !readDateText(operand))
      return `LOWER(${comparable}) ${operator} ${formatSqlStringLiteral(lower, dialect)}`
  }
  if (isCast) return `${comparable} ${operator} ${text}`
  // Other servers refuse to compare a text with a number. A quoted one takes the type of its column.
  const takesNumber = isOrdered && (dialect === 'sqlite' || dialect === 'mysql')
  if (isNumber && (isNumericSqlType(dataType) || takesNumber)) {
    const isRounded = /^(real|float)\b/i.test(dataType)
    if (isRounded && dialect === 'mysql') return `${writeShownFloat(column)} ${operator} ${operand}`
    // The column can't store 0.1 exactly. A quoted 0.1 is rounded to the column's type too, and so is equal.
    const isQuoted = isRounded && dialect !== 'sqlite' && dialect !== 'oracle'
    return `${column} ${operator} ${isQuoted ? text : operand}`
  }
  // A computed column has no type in SQLite: it may hold the number or its text, which are never equal.
  if (isNumber && dialect === 'sqlite' && String(Number(operand)) === operand)
    return `${column} ${operator === '=' ? 'IN' : 'NOT IN'} (${operand}, ${text})`
  return `${column} ${operator} ${text}`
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
    case 'comparison':
      return writeComparison(column, rule.operator, rule.operand, dataType, dialect)
  }
}
