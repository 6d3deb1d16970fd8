/*
 * Turns a scorecard specification into the text of one query, by one of three templates. Two of
 * them are written here, and both put out a block for each metric and join the blocks with
 * `unionAll`. In the period-over-period template all metrics read one table and share the `anchor`
 * and `bounds` subqueries. In the union template each metric has its own table and carries its own
 * anchor inside its block. Missing tables, columns or metrics throw before a query is returned.
 */
import type { SqlDialect } from '@/shared/data/sqlDialect'
import { buildCategoryTargetJoinSql } from './categoryTargetJoinSql'
import type {
  MultiMetricUnionParams,
  PeriodOverPeriodMetricSpec,
  PeriodOverPeriodParams,
  ScorecardSqlSpec,
  UnionMetricSpec,
} from './scorecardSqlSpec'
import {
  createSqlWriter,
  hasText,
  joinedBounds,
  named,
  nested,
  type SqlWriter,
  unionAll,
  where,
} from './sqlWriter'

/** One SELECT that returns the canonical columns, or an error that says what is missing. */
export const generateScorecardSql = (dialect: SqlDialect, spec: ScorecardSqlSpec): string => {
  const sql = createSqlWriter(dialect)
  switch (spec.templateKind) {
    case 'period_over_period':
      return buildPeriodOverPeriodSql(sql, spec.params)
    case 'multi_metric_union':
      return buildMultiMetricUnionSql(sql, spec.params)
    case 'category_target_join':
      return buildCategoryTargetJoinSql(sql, spec.params)
  }
}

/**
 * Handed to `boundsQuery` for the start of the trend. Without trend rows it gets 0 instead.
 */
const TREND_MONTHS = 12

const buildPeriodOverPeriodSql = (sql: SqlWriter, params: PeriodOverPeriodParams): string => {
  const { schema, tableName, dateColumn, dateType, preset, anchorMode, metrics, includeTrendRows, filters } =
    params
  const lacks = (what: string) => new Error(`Period-over-period template requires ${what}.`)
  if (!hasText(tableName)) throw lacks('a table name')
  if (!hasText(dateColumn)) throw lacks('a date column')
  if (metrics.length === 0) throw lacks('at least one metric')
  // Trend rows are monthly, so their window is always the month to date, whatever the preset. That
  // is why `all_time` is refused only without them.
  const window = includeTrendRows ? 'mtd' : preset
  if (window === 'all_time') throw lacks('a comparison window')

  const table = sql.quoteQualifiedTable(schema, tableName)
  const day = sql.dayExpr(`t.${sql.quoteIdent(dateColumn)}`, dateType)
  const month = sql.monthStartExpr(day)
  const from = [`FROM ${table} t`, 'CROSS JOIN bounds b']
  // The others end on the same day.
  const endingColumn = ({ valueColumn, isAlwaysFilled }: PeriodOverPeriodMetricSpec) =>
    anchorMode === 'today' || isAlwaysFilled ? '' : valueColumn
  // Metrics that end alike share one set of bounds. Value columns x, x and an always filled one
  // give two entries, with the indexes 0, 0 and 1.
  const valueColumns = [...new Set(metrics.map(endingColumn))]

  const writeBlock = (metric: PeriodOverPeriodMetricSpec): string[] => {
    const value = `t.${sql.quoteIdent(metric.valueColumn)}`
    // `indexOf` finds an entry for each metric, because the list was built with the same
    // `endingColumn`.
    const bounds = joinedBounds(valueColumns.indexOf(endingColumn(metric)))
    const filtered = sql.buildFilterClause([...(filters ?? []), ...(metric.filters ?? [])], 't')
    // One row for each metric. Because of the GROUP BY, a metric whose filters leave no rows
    // returns none, where a bare aggregate would return a row of NULLs.
    if (!includeTrendRows)
      return [
        ...sql.selectMetric(metric, {
          ...sql.compare(metric.aggregation, value, day, bounds),
          date: bounds.curEnd,
        }),
        ...from,
        ...where(filtered),
        `GROUP BY ${bounds.curEnd}`,
      ]
    const actual = sql.buildAggregationExpr(metric.aggregation, value)
    const priorDays = `${day} BETWEEN ${bounds.prevStart} AND ${bounds.prevEnd}`
    // A subquery, because the rows of the month before fall into another group of the outer query.
    // It has its own `t` and `b`, and repeats the filters so that both figures count the same kind
    // of rows.
    const prior = ['SELECT', actual, ...from, ...where(priorDays, filtered)].join(' ')
    // One row for each month that has data. With data up to 10 June, the June row gets 1 to 10 May
    // as its prior value, while the May row holds all of May and a NULL prior.
    return [
      ...sql.selectMetric(metric, {
        actual,
        // The latest month may still run: it is compared with the same days of the one before.
        prior: `CASE WHEN MAX(${month}) = MAX(${bounds.curStart}) THEN (${prior}) END`,
        date: month,
      }),
      ...from,
      ...where(`${day} BETWEEN ${bounds.trendStart} AND ${bounds.curEnd}`, filtered),
      `GROUP BY ${month}`,
    ]
  }

  // `boundsQuery` must be told the same number of value columns that `anchorQuery` gets, since the
  // blocks address their bounds by index.
  return [
    `WITH ${named('anchor', sql.anchorQuery(table, { ...params, valueColumns }))},`,
    named('bounds', sql.boundsQuery(window, valueColumns.length, includeTrendRows ? TREND_MONTHS : 0)),
    unionAll(metrics.map(writeBlock)),
  ].join('\n')
}

const buildMultiMetricUnionSql = (sql: SqlWriter, { metrics }: MultiMetricUnionParams): string => {
  if (metrics.length === 0) throw new Error('Multi-metric union template requires at least one metric.')
  return unionAll(metrics.map((metric) => writeUnionBlock(sql, metric)))
}

const writeUnionBlock = (sql: SqlWriter, metric: UnionMetricSpec): string[] => {
  const { metricName, tableName, valueColumn, aggregation, priorValue, periodPreset } = metric
  const { dateColumn, dateType } = metric
  if (!hasText(tableName)) throw new Error(`Metric "${metricName}" requires a table name.`)
  if (!hasText(valueColumn)) throw new Error(`Metric "${metricName}" requires a value column.`)
  const table = sql.quoteQualifiedTable(metric.schema, tableName)
  const value = `t.${sql.quoteIdent(valueColumn)}`
  const filtered = where(sql.buildFilterClause(metric.filters, 't'))

  // Without a window, the whole table is aggregated with no GROUP BY, so even an empty table gives
  // a row. A prior value can then only be the fixed one.
  if (!hasText(dateColumn) || !periodPreset || periodPreset === 'all_time') {
    const date = hasText(dateColumn)
      ? `MAX(${sql.dayExpr(`t.${sql.quoteIdent(dateColumn)}`, dateType)})`
      : sql.currentDateExpr
    const figures = {
      actual: sql.buildAggregationExpr(aggregation, value),
      prior: sql.formatSqlNumber(priorValue),
      date,
    }
    return [...sql.selectMetric(metric, figures), `FROM ${table} t`, ...filtered]
  }

  // The alias `a` is given to the nested anchor query below, so the bounds are written out in
  // terms of its column. Each block can thus have a preset of its own.
  const date = 'a.anchor_date'
  const bounds = sql.boundsOf(date, periodPreset)
  const day = sql.dayExpr(`t.${sql.quoteIdent(dateColumn)}`, dateType)
  const { actual, prior } = sql.compare(aggregation, value, day, bounds)
  // A fixed `priorValue` wins over the computed one, and 0 counts as fixed because only
  // `undefined` is tested. Grouping by the anchor date allows it to be selected beside the
  // aggregates.
  return [
    ...sql.selectMetric(metric, {
      actual,
      prior: priorValue === undefined ? prior : sql.formatSqlNumber(priorValue),
      date,
    }),
    `FROM ${table} t`,
    ...nested(
      'CROSS JOIN',
      sql.anchorQuery(table, {
        ...metric,
        dateColumn,
        valueColumns: [metric.isAlwaysFilled ? '' : valueColumn],
      }),
      ' a',
    ),
    ...filtered,
    `GROUP BY ${date}`,
  ]
}
