import type { SqlDialect } from '@/shared/data/sqlDialect'
import { formatIsoDay } from '@/shared/insights/engine/values/bucketValue'
import { BLANK_LABEL } from '@/shared/insights/engine/values/labels'
import { MS_PER_DAY, parseUtcDate } from '@/shared/insights/engine/values/parseUtcDate'
import type { FilterValue } from '@/shared/insights/insightFilter'
import type { ScorecardTableSource } from '@/shared/insights/scorecard/scorecardMetricSource'
import { holdsDates, writeDate } from '@/shared/sql/gridSql/shownDates'
import { formatSqlBooleanLiteral, formatSqlStringLiteral } from '@/shared/sql/literals'
import { formatQualifiedTable, quoteIdent } from '@/shared/sql/quoting'
import { operandsOf } from './metricSources'
import { type FittedFilter, getRowBudget } from './sourcePlan'

const COMPARISONS = { gt: '>', gte: '>=', lt: '<', lte: '<=' }

const TEXT_TYPES: Record<SqlDialect, string> = {
  sqlite: 'TEXT',
  duckdb: 'TEXT',
  postgres: 'TEXT',
  mysql: 'CHAR',
  tsql: 'NVARCHAR(MAX)',
  oracle: 'VARCHAR2(4000)',
}

const DAY_RE = /^\d{4}-\d\d-\d\d$/

interface Column {
  /** Quoted. */
  name: string
  dataType?: string
  dialect: SqlDialect
}

const writeText = (text: string, { dataType = '', dialect }: Column): string =>
  (holdsDates(dataType, dialect) && writeDate(text, dataType, dialect)) ||
  formatSqlStringLiteral(text, dialect)

/** The value as it can be compared with the column. */
const writeValue = (value: FilterValue, column: Column): string => {
  if (typeof value === 'boolean') return formatSqlBooleanLiteral(value, column.dialect)
  if (typeof value !== 'number') return writeText(String(value).replaceAll('\0', ''), column)
  if (!Number.isFinite(value)) throw new Error('Invalid non-finite filter literal')
  return String(value)
}

/** The most values that Oracle takes in a list. Its limit is the lowest. */
const LONGEST_LIST = 1000

/** For the page an empty text is blank too. */
const isBlankOr = ({ name, dialect }: Column, texts: string[]): string => {
  const literals = ['', ...texts].map((text) => formatSqlStringLiteral(text, dialect))
  return `${name} IS NULL OR CAST(${name} AS ${TEXT_TYPES[dialect]}) IN (${literals.join(', ')})`
}

const isListed = (column: Column, values: FilterValue[]): string | undefined => {
  if (values.length > LONGEST_LIST) return undefined
  // SQLite has no booleans, and the page takes the text "true" for one.
  if (
    values.length === 0 ||
    (column.dialect === 'sqlite' && values.some((value) => typeof value === 'boolean'))
  )
    return undefined
  const literals = values.filter((value) => value !== BLANK_LABEL).map((value) => writeValue(value, column))
  const listed =
    literals.length === 1 ? `${column.name} = ${literals[0]}` : `${column.name} IN (${literals.join(', ')})`
  if (literals.length === values.length) return listed
  const blank = isBlankOr(column, [BLANK_LABEL])
  return literals.length === 0 ? `(${blank})` : `(${listed} OR ${blank})`
}

const isOther = (column: Column, value: FilterValue): string | undefined => {
  const { name, dialect } = column
  if (value === BLANK_LABEL) return `${name} IS NOT NULL`
  // For these servers "paid" and "Paid" are equal.
  if (typeof value === 'string' && (dialect === 'mysql' || dialect === 'tsql')) return undefined
  return `(${name} <> ${writeValue(value, column)} OR ${name} IS NULL)`
}

/** Servers order texts in their own ways; only numbers and days mean the same everywhere. */
const isOrdered = (
  column: Column,
  operator: keyof typeof COMPARISONS,
  operand: FilterValue,
): string | undefined => {
  const { name, dialect } = column
  if (typeof operand === 'number') {
    const number = dialect === 'sqlite' ? `CAST(${name} AS NUMERIC)` : name
    return `${number} ${COMPARISONS[operator]} ${writeValue(operand, column)}`
  }
  const day = typeof operand === 'string' && DAY_RE.test(operand) && parseUtcDate(operand)
  if (!day) return undefined
  // "Up to a day" takes in all of it, and the server's day may be one off that in UTC.
  const days = { gt: -1, gte: -1, lt: 1, lte: 2 }[operator]
  const bound = formatIsoDay(new Date(day.getTime() + days * MS_PER_DAY))
  return `${name} ${days < 0 ? '>=' : '<'} ${writeText(bound, column)}`
}

const toCondition = (filter: FittedFilter, dialect: SqlDialect): string | undefined => {
  const { operator, dataType } = filter
  const column = { name: quoteIdent(filter.column, dialect), dataType, dialect }
  const operands = operandsOf(filter)
  const [first] = operands
  switch (operator) {
    case 'is_null':
      return `(${isBlankOr(column, [])})`
    case 'is_not_null':
      return `${column.name} IS NOT NULL`
    case 'in':
      return isListed(column, operands)
    case 'eq':
      return isListed(column, operands.slice(0, 1))
    case 'neq':
      return first === undefined ? undefined : isOther(column, first)
    case 'gt':
    case 'gte':
    case 'lt':
    case 'lte':
      return first === undefined ? undefined : isOrdered(column, operator, first)
    default:
      return undefined
  }
}

/**
 * The conditions only save loading rows. The page filters again, so they may let through too many rows, but
 * never too few.
 */
export const buildTableFrom = (
  { schema, tableName, filters = [] }: ScorecardTableSource,
  dialect: SqlDialect,
): string => {
  const conditions = filters.flatMap((filter) => toCondition(filter, dialect) ?? [])
  const where = conditions.length > 0 ? ` WHERE ${conditions.join(' AND ')}` : ''
  return `FROM ${formatQualifiedTable(schema, tableName, dialect)}${where}`
}

/** The statement that reads a table for metrics, up to so many rows; 0 means all of them. */
export const buildScorecardTableSql = (
  source: ScorecardTableSource,
  dialect: SqlDialect,
  rowLimit = getRowBudget(source),
): string => {
  const from = buildTableFrom(source, dialect)
  if (rowLimit === 0) return `SELECT * ${from}`
  if (dialect === 'tsql') return `SELECT TOP (${rowLimit}) * ${from}`
  return `SELECT * ${from} ${dialect === 'oracle' ? `FETCH FIRST ${rowLimit} ROWS ONLY` : `LIMIT ${rowLimit}`}`
}
