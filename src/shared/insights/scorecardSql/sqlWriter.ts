import type { SqlDialect } from '@/shared/data/sqlDialect'
import type { Aggregation } from '@/shared/insights/aggregation'
import type { ComparisonPreset, ScorecardAnchorMode } from '@/shared/insights/scorecard/scorecardPeriod'
import { inUtc, isInstant } from '@/shared/sql/gridSql/shownDates'
import { formatSqlBooleanLiteral, formatSqlStringLiteral } from '@/shared/sql/literals'
import { formatQualifiedTable, quoteIdent as quoteName } from '@/shared/sql/quoting'
import { buildPeriodBoundsExpressions, FRAGMENTS, type PeriodBounds } from './dialectFragments'
import type { PeriodOverPeriodMetricSpec, ScorecardSqlFilter, SqlLiteral } from './scorecardSqlSpec'

/** What every statement returns, by the part that the column plays in a scorecard. */
export const CANONICAL_COLUMNS = {
  metricField: 'MetricName',
  groupField: 'Perspective',
  actualField: 'ActualValue',
  targetField: 'TargetValue',
  priorField: 'PriorValue',
  dateField: 'PeriodDate',
} as const

export const DEFAULT_PERSPECTIVE = 'Performance'

/** The first of several keeps the plain name. */
const numbered = (name: string, index: number): string => (index === 0 ? name : `${name}_${index + 1}`)

/** The columns of the table expression `bounds`, joined as `b`, for one of the value columns. */
export const joinedBounds = (index = 0): PeriodBounds & { trendStart: string } => ({
  trendStart: numbered('b.trend_start', index),
  curStart: numbered('b.cur_start', index),
  curEnd: numbered('b.cur_end', index),
  prevStart: numbered('b.prev_start', index),
  prevEnd: numbered('b.prev_end', index),
})

export const hasText = (text: string | undefined): text is string => Boolean(text?.trim())

const withoutNul = (text: string): string => text.replaceAll('\0', '')

const checkName = (name: string): string => {
  const checked = withoutNul(name)
  if (!hasText(checked)) throw new Error('SQL identifier cannot be empty.')
  return checked
}

/** A query in brackets. */
export const nested = (before: string, lines: string[], after = ''): string[] => [
  `${before} (`,
  ...lines.map((line) => `  ${line}`),
  `)${after}`,
]

/** One table expression of a WITH clause. */
export const named = (name: string, lines: string[]): string => nested(`${name} AS`, lines).join('\n')

/** SELECT, with each column on a line of its own. */
export const select = (...columns: string[]): string[] => [
  'SELECT',
  ...columns.map((column, index) => `  ${column}${index < columns.length - 1 ? ',' : ''}`),
]

export const unionAll = (blocks: string[][]): string =>
  blocks.map((lines) => lines.join('\n')).join('\nUNION ALL\n')

/** No line where there is no condition. */
export const where = (...conditions: string[]): string[] => {
  const clause = conditions.filter(Boolean).join(' AND ')
  return clause ? [`WHERE ${clause}`] : []
}

const COMPARISONS = { eq: '=', neq: '<>', gt: '>', gte: '>=', lt: '<', lte: '<=' }

/** Expressions; the values are not cast yet. */
interface ScorecardRow {
  name: string
  perspective: string
  actual: string
  target: string
  prior: string
  date: string
}

interface Anchor {
  dateColumn: string
  dateType?: string
  /** Empty names stand for columns that have a value in every row. */
  valueColumns: string[]
  /** Adds `first_day`, and `is_daily`: whether a month has more dates than a monthly table with a few corrections. */
  forTargets?: boolean
  anchorMode?: ScorecardAnchorMode
  filters?: ScorecardSqlFilter[]
}

export type SqlWriter = ReturnType<typeof createSqlWriter>

/** The pieces that all templates are made of. Names and values enter a statement only through these. */
export const createSqlWriter = (dialect: SqlDialect) => {
  const fragments = FRAGMENTS[dialect]
  const { castFloatExpr, castDateExpr, currentDateExpr, nowExpr } = fragments

  const quoteIdent = (name: string) => quoteName(checkName(name), dialect)
  const quoteQualifiedTable = (schema: string | undefined, name: string) =>
    formatQualifiedTable(hasText(schema) ? checkName(schema) : undefined, checkName(name), dialect)
  const quoteSqlString = (value: string) => formatSqlStringLiteral(withoutNul(value), dialect)
  const formatSqlNumber = (value: number | undefined) => {
    if (value !== undefined && !Number.isFinite(value))
      throw new Error(`Invalid SQL numeric literal: ${value}`)
    return String(value ?? 'NULL')
  }

  const formatSqlLiteral = (value: SqlLiteral): string => {
    if (typeof value === 'boolean') return formatSqlBooleanLiteral(value, dialect)
    return typeof value === 'number' ? formatSqlNumber(value) : quoteSqlString(value)
  }

  const toPredicate = (filter: ScorecardSqlFilter, prefix: string): string => {
    const { operator, value = null, values = [] } = filter
    const column = prefix + quoteIdent(filter.column)
    switch (operator) {
      case 'is_null':
        return `${column} IS NULL`
      case 'is_not_null':
        return `${column} IS NOT NULL`
      case 'in':
        return values.length === 0 ? '1 = 0' : `${column} IN (${values.map(formatSqlLiteral).join(', ')})`
      default:
        if (!Object.hasOwn(COMPARISONS, operator)) throw new Error(`Unsupported filter operator: ${operator}`)
        if (value === null) return `${column} IS ${operator === 'neq' ? 'NOT NULL' : 'NULL'}`
        return `${column} ${COMPARISONS[operator]} ${formatSqlLiteral(value)}`
    }
  }

  /** Empty without filters. */
  const buildFilterClause = (filters: ScorecardSqlFilter[] = [], tableAlias?: string): string =>
    filters.map((filter) => toPredicate(filter, tableAlias ? `${tableAlias}.` : '')).join(' AND ')

  /** Aggregates only the rows that meet the condition, if there is one. */
  const buildAggregationExpr = (aggregation: Aggregation, column: string, condition?: string): string => {
    const of = (value: string) => (condition ? `CASE WHEN ${condition} THEN ${value} END` : value)
    // SQL Server adds and divides integers as integers, and MySQL gives their average four decimals.
    const exactIn = (...dialects: SqlDialect[]): string =>
      of(dialects.includes(dialect) ? castFloatExpr(column) : column)
    switch (aggregation) {
      case 'SUM':
      case 'NONE':
        return `SUM(${exactIn('tsql')})`
      case 'AVG':
        return `AVG(${exactIn('tsql', 'mysql')})`
      case 'COUNT_DISTINCT':
        return `COUNT(DISTINCT ${of(column)})`
      case 'COUNT':
      case 'MIN':
      case 'MAX':
        return `${aggregation}(${of(column)})`
      default:
        throw new Error(`Unsupported SQL aggregation: ${aggregation}`)
    }
  }

  /** The days of a column as the grid shows them, wherever the server stands. */
  const dayExpr = (column: string, dataType = ''): string => castDateExpr(inUtc(column, dataType, dialect))

  const todayExpr = (dataType = ''): string =>
    isInstant(dataType, dialect) ? dayExpr(nowExpr, dataType) : currentDateExpr

  /** Both periods in one pass over the table. */
  const compare = (aggregation: Aggregation, column: string, day: string, bounds: PeriodBounds) => {
    const within = (start: string, end: string) =>
      buildAggregationExpr(aggregation, column, `${day} BETWEEN ${start} AND ${end}`)
    return { actual: within(bounds.curStart, bounds.curEnd), prior: within(bounds.prevStart, bounds.prevEnd) }
  }

  /**
   * One row with the day on which the periods of each column end: `anchor_date`, `anchor_date_2` and so on. Days to come
   * are plans or slips of the pen, and count only where there are no others. In a table with one date a month, a month
   * without a value isn't known yet.
   */
  const anchorQuery = (
    from: string,
    { dateColumn, dateType, valueColumns, forTargets, anchorMode, filters }: Anchor,
  ): string[] => {
    const today = todayExpr(dateType)
    if (anchorMode === 'today' && !forTargets)
      return [`SELECT ${today} AS anchor_date${dialect === 'oracle' ? ' FROM DUAL' : ''}`]
    const day = dayExpr(quoteIdent(dateColumn), dateType)
    const rows = [`FROM ${from}`, ...where(buildFilterClause(filters))]
    const known = valueColumns.flatMap((name, index) =>
      name ? [`COUNT(${quoteIdent(name)}) AS ${numbered('known', index)}`] : [],
    )
    const isGrouped = forTargets || known.length > 0
    const anyDay = isGrouped ? 'any_day' : day
    const dates = [...select(`${day} AS any_day`, ...known), ...rows, `GROUP BY ${day}`]

    const { lastDayExpr = today } = fragments
    const latest = (condition = '') =>
      `MAX(CASE WHEN ${anyDay} <= ${lastDayExpr}${condition} THEN ${anyDay} END)`
    const months = `COUNT(DISTINCT ${fragments.monthStartExpr('any_day')})`
    const ends = valueColumns.map((name, index) => {
      const alias = numbered('anchor_date', index)
      if (anchorMode === 'today') return `${today} AS ${alias}`
      if (!name) return `COALESCE(${latest()}, MAX(${anyDay})) AS ${alias}`
      return [
        'COALESCE(',
        `  CASE WHEN COUNT(any_day) = ${months} THEN ${latest(` AND ${numbered('known', index)} > 0`)} END,`,
        `  ${latest()},`,
        '  MAX(any_day)',
        `) AS ${alias}`,
      ].join('\n    ')
    })
    const rhythm = [
      'MIN(any_day) AS first_day',
      `CASE WHEN COUNT(any_day) > 4 * ${months} THEN 1 ELSE 0 END AS is_daily`,
    ]
    return [
      ...select(...ends, ...(forTargets ? rhythm : [])),
      ...(isGrouped ? nested('FROM', dates, ' dates') : rows),
    ]
  }

  const boundsOf = (anchor: string, preset: ComparisonPreset) =>
    buildPeriodBoundsExpressions(anchor, preset, dialect)

  /** The bounds of as many value columns as the anchor has. */
  const boundsQuery = (preset: ComparisonPreset, count = 1, trendMonths = 0): string[] => {
    const columns = Array.from({ length: count }, (_, index) => {
      const { curStart, curEnd, prevStart, prevEnd } = boundsOf(numbered('anchor_date', index), preset)
      const trendStart = fragments.back(curStart, trendMonths - 1, 'month')
      return [
        ...(trendMonths ? [`${trendStart} AS ${numbered('trend_start', index)}`] : []),
        `${curEnd} AS ${numbered('cur_end', index)}`,
        `${curStart} AS ${numbered('cur_start', index)}`,
        `${prevEnd} AS ${numbered('prev_end', index)}`,
        `${prevStart} AS ${numbered('prev_start', index)}`,
      ]
    })
    return [...select(...columns.flat()), 'FROM anchor']
  }

  const selectRow = ({ name, perspective, actual, target, prior, date }: ScorecardRow): string[] =>
    select(
      `${name} AS ${quoteIdent(CANONICAL_COLUMNS.metricField)}`,
      `${perspective} AS ${quoteIdent(CANONICAL_COLUMNS.groupField)}`,
      `${castFloatExpr(actual)} AS ${quoteIdent(CANONICAL_COLUMNS.actualField)}`,
      `${castFloatExpr(target)} AS ${quoteIdent(CANONICAL_COLUMNS.targetField)}`,
      `${castFloatExpr(prior)} AS ${quoteIdent(CANONICAL_COLUMNS.priorField)}`,
      `${date} AS ${quoteIdent(CANONICAL_COLUMNS.dateField)}`,
    )

  /** A row whose name, perspective and target the user has typed. */
  const selectMetric = (
    { metricName, perspective, targetValue }: PeriodOverPeriodMetricSpec,
    figures: Pick<ScorecardRow, 'actual' | 'prior' | 'date'>,
  ): string[] =>
    selectRow({
      name: quoteSqlString(metricName),
      perspective: quoteSqlString(perspective?.trim() || DEFAULT_PERSPECTIVE),
      target: formatSqlNumber(targetValue),
      ...figures,
    })

  return {
    ...fragments,
    quoteIdent,
    quoteQualifiedTable,
    quoteSqlString,
    formatSqlNumber,
    buildFilterClause,
    buildAggregationExpr,
    dayExpr,
    compare,
    anchorQuery,
    boundsOf,
    boundsQuery,
    selectRow,
    selectMetric,
  }
}
