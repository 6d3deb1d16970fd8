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

/** The condition that a column holds a text, in any letter case. */
export const buildSearchPredicate = (
  column: string,
  text: string,
  dataType: string,
  dialect: SqlDialect,
): string => {
  const pattern = formatContainsPattern(text.trim(), dialect)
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
      const isOrdered = /^[<>]=?$/.test(rule.operator)
      const isNumber = /^-?\d+(\.\d+)?$/.test(rule.operand) && (isNumericSqlType(dataType) || isOrdered)
      const operand = isNumber ? rule.operand : formatSqlStringLiteral(rule.operand, dialect)
      return `${column} ${rule.operator} ${operand}`
    }
  }
}
