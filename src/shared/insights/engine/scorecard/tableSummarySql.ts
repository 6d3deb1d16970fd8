/*
 * Builds the single SELECT that summarises a scorecard's table: a row for each combination of days
 * and keys, with the count of each measure and, for numbers, its sum and extremes. Day and key
 * columns become group expressions, measures become aggregates, and both are put before the
 * source's FROM clause. The result's columns are named by position, so whoever reads them must go
 * by the same order of days, keys and measures.
 */
import { isDateType } from '@/shared/columns/describeColumn'
import type { SqlDialect } from '@/shared/data/sqlDialect'
import { isNumericSqlType } from '@/shared/grid/numbers/sqlTypes'
import type { ScorecardTableSource } from '@/shared/insights/scorecard/scorecardMetricSource'
import { createSqlWriter, select } from '@/shared/insights/scorecardSql/sqlWriter'
import { buildTableFrom } from './tableSourceSql'
import { isTextType, type TableSummary } from './tableSummary'

/**
 * Elsewhere the declared type decides, but in SQLite each cell does: a text that gives no day
 * stays as it is, so it still forms a group.
 */
const writeDay = (column: string, dataType: string, dialect: SqlDialect): string => {
  const { dayExpr } = createSqlWriter(dialect)
  // SQLite keeps dates as texts, and would read a number as a Julian day.
  if (dialect === 'sqlite')
    return `CASE TYPEOF(${column}) WHEN 'text' THEN COALESCE(${dayExpr(column)}, ${column}) ELSE ${column} END`
  return isDateType(dataType) ? dayExpr(column, dataType) : column
}

/** Keeps "paid" and "Paid" apart as the page does, where the server would group them together. */
const writeKey = (column: string, dataType: string, dialect: SqlDialect): string => {
  if (!isTextType(dataType)) return column
  if (dialect === 'tsql') return `${column} COLLATE Latin1_General_BIN2`
  return dialect === 'mysql' ? `CAST(${column} AS CHAR) COLLATE utf8mb4_bin` : column
}

export const buildTableSummarySql = (
  source: ScorecardTableSource,
  { days, keys, measures }: TableSummary,
  dialect: SqlDialect,
): string => {
  const sql = createSqlWriter(dialect)
  const groups = [
    ...days.map(({ name, dataType }) => writeDay(sql.quoteIdent(name), dataType, dialect)),
    ...keys.map(({ name, dataType }) => writeKey(sql.quoteIdent(name), dataType, dialect)),
  ]
  const named = (expression: string, alias: string) => `${expression} AS ${sql.quoteIdent(alias)}`
  const figures = measures.flatMap(({ name, dataType }, index) => {
    const column = sql.quoteIdent(name)
    // An empty text is blank.
    const filled = isTextType(dataType) && dialect !== 'oracle' ? `NULLIF(${column}, '')` : column
    // COUNT skips NULL, so empty texts turned into NULL above aren't counted. Oracle stores an
    // empty text as NULL anyway.
    const count = named(`COUNT(${filled})`, `n${index}`)
    // A numeric measure at index 1 gives n1, s1, a1 and z1, any other only n1.
    if (!isNumericSqlType(dataType)) return [count]
    return [
      count,
      named(sql.buildAggregationExpr('SUM', column), `s${index}`),
      named(`MIN(${column})`, `a${index}`),
      named(`MAX(${column})`, `z${index}`),
    ]
  })
  // MariaDB doesn't recognise an expression with a collation.
  const groupedBy = dialect === 'mysql' ? groups.map((_, index) => index + 1) : groups
  // The groups must come first, since MySQL groups by their positions: two give GROUP BY 1, 2.
  // Without groups the clause is dropped and the aggregates cover the whole table.
  return [
    ...select(...groups.map((group, index) => named(group, `k${index}`)), ...figures),
    buildTableFrom(source, dialect),
    ...(groups.length > 0 ? [`GROUP BY ${groupedBy.join(', ')}`] : []),
  ].join('\n')
}
