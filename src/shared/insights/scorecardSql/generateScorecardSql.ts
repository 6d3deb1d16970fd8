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
  JOINED_BOUNDS,
  named,
  type SqlWriter,
  select,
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

const TREND_MONTHS = 12

const buildPeriodOverPeriodSql = (sql: SqlWriter, params: PeriodOverPeriodParams): string => {
  const { schema, tableName, dateColumn, dateType, preset, metrics, includeTrendRows, filters } = params
  const lacks = (what: string) => new Error(`Period-over-period template requires ${what}.`)
  if (!hasText(tableName)) throw lacks('a table name')
  if (!hasText(dateColumn)) throw lacks('a date column')
  if (metrics.length === 0) throw lacks('at least one metric')

  const table = sql.quoteQualifiedTable(schema, tableName)
  const day = sql.dayExpr(`t.${sql.quoteIdent(dateColumn)}`, dateType)
  const from = [`FROM ${table} t`, 'CROSS JOIN bounds b']
  const filtersOf = (metric: PeriodOverPeriodMetricSpec) =>
    sql.buildFilterClause([...(filters ?? []), ...(metric.filters ?? [])], 't')
  const statement = (bounds: string[], blocks: string[][]) =>
    [
      `WITH ${named('anchor', sql.anchorQuery(table, params))},`,
      named('bounds', bounds),
      unionAll(blocks),
    ].join('\n')

  if (includeTrendRows) {
    const start = sql.back(sql.monthStartExpr('anchor_date'), TREND_MONTHS - 1, 'month')
    const month = sql.monthStartExpr(day)
    const { curStart, prevStart, prevEnd } = sql.boundsOf('anchor_date', 'mtd')
    const bounds = select(
      'anchor_date AS cur_end',
      `${start} AS trend_start`,
      `${curStart} AS cur_start`,
      `${prevStart} AS prev_start`,
      `${prevEnd} AS prev_end`,
    )
    // The latest month may still run: it is compared with the same days of the one before.
    const priorOf = (metric: PeriodOverPeriodMetricSpec, value: string) => {
      const days = `${day} BETWEEN b.prev_start AND b.prev_end`
      const prior = ['SELECT', sql.buildAggregationExpr(metric.aggregation, value), ...from]
      return `CASE WHEN ${month} = MAX(b.cur_start) THEN (${[...prior, ...where(days, filtersOf(metric))].join(' ')}) END`
    }
    return statement(
      [...bounds, 'FROM anchor'],
      metrics.map((metric) => [
        ...sql.selectMetric(metric, {
          actual: sql.buildAggregationExpr(metric.aggregation, `t.${sql.quoteIdent(metric.valueColumn)}`),
          prior: priorOf(metric, `t.${sql.quoteIdent(metric.valueColumn)}`),
          date: month,
        }),
        ...from,
        ...where(`${day} BETWEEN b.trend_start AND b.cur_end`, filtersOf(metric)),
        `GROUP BY ${month}`,
      ]),
    )
  }

  if (preset === 'all_time') throw lacks('a comparison window')
  return statement(
    sql.boundsQuery(preset),
    metrics.map((metric) => [
      ...sql.selectMetric(metric, {
        ...sql.compare(metric.aggregation, `t.${sql.quoteIdent(metric.valueColumn)}`, day, JOINED_BOUNDS),
        date: 'b.cur_end',
      }),
      ...from,
      ...where(filtersOf(metric)),
      'GROUP BY b.cur_end',
    ]),
  )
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

  const date = 'a.anchor_date'
  const bounds = sql.boundsOf(date, periodPreset)
  const day = sql.dayExpr(`t.${sql.quoteIdent(dateColumn)}`, dateType)
  const { actual, prior } = sql.compare(aggregation, value, day, bounds)
  return [
    ...sql.selectMetric(metric, {
      actual,
      prior: priorValue === undefined ? prior : sql.formatSqlNumber(priorValue),
      date,
    }),
    `FROM ${table} t`,
    `CROSS JOIN (${sql.anchorQuery(table, { ...metric, dateColumn }).join(' ')}) a`,
    ...filtered,
    `GROUP BY ${date}`,
  ]
}
