import type { Aggregation } from '@/shared/insights/aggregation'
import type { CategoryTargetJoinParams } from './scorecardSqlSpec'
import {
  CANONICAL_COLUMNS,
  DEFAULT_PERSPECTIVE,
  hasText,
  JOINED_BOUNDS,
  named,
  type SqlWriter,
  select,
  where,
} from './sqlWriter'

/** Each side is reduced to one row for each key before the join, so that neither multiplies the other. */
export const buildCategoryTargetJoinSql = (sql: SqlWriter, params: CategoryTargetJoinParams): string => {
  const lacks = (what: string) => new Error(`Category-to-target join template requires ${what}.`)
  if (!hasText(params.factTable)) throw lacks('a fact table')
  if (!hasText(params.targetTable)) throw lacks('a target table')
  if (!hasText(params.factKeyColumn) || !hasText(params.targetKeyColumn))
    throw lacks('join key columns on both tables')
  if (!hasText(params.factValueColumn) || !hasText(params.targetValueColumn))
    throw lacks('value columns on both tables')

  const { driveFromTargets = true } = params
  const hasPerspectives = hasText(params.targetPerspectiveColumn) || hasText(params.factPerspectiveColumn)
  const perspective = sql.quoteSqlString(DEFAULT_PERSPECTIVE)
  const { groupField, metricField } = CANONICAL_COLUMNS
  return [
    `WITH ${[...writeBounds(sql, params), writeFacts(sql, params), writeTargets(sql, params)].join(',\n')}`,
    ...sql.selectRow({
      name: `COALESCE(t.target_metric_name, ${driveFromTargets ? 't' : 'f'}.metric_key)`,
      perspective: hasPerspectives
        ? `COALESCE(t.target_perspective, f.fact_perspective, ${perspective})`
        : perspective,
      // Where nothing happened, the sum is zero, but there is no average.
      actual:
        driveFromTargets && SUMS.includes(params.factAggregation)
          ? 'COALESCE(f.actual_val, 0)'
          : 'f.actual_val',
      target: 't.target_val',
      prior: hasText(params.targetPriorColumn) ? 'COALESCE(f.prior_val, t.target_prior_val)' : 'f.prior_val',
      date: `COALESCE(f.period_date, ${sql.currentDateExpr})`,
    }),
    ...(driveFromTargets
      ? ['FROM target_agg t', 'LEFT JOIN fact_agg f ON t.metric_key = f.metric_key']
      : ['FROM fact_agg f', 'LEFT JOIN target_agg t ON f.metric_key = t.metric_key']),
    `ORDER BY ${(hasPerspectives ? [groupField, metricField] : [metricField]).map(sql.quoteIdent).join(', ')}`,
  ].join('\n')
}

const SUMS: Aggregation[] = ['SUM', 'COUNT', 'COUNT_DISTINCT']

const isWindowed = ({ factDateColumn, periodPreset = 'all_time' }: CategoryTargetJoinParams): boolean =>
  hasText(factDateColumn) && periodPreset !== 'all_time'

const hasDatedTargets = ({ factDateColumn, targetDateColumn }: CategoryTargetJoinParams): boolean =>
  hasText(factDateColumn) && hasText(targetDateColumn)

/** The days of the facts, which the targets keep to. Of all time, they begin with the month of the first fact. */
const writeBounds = (sql: SqlWriter, params: CategoryTargetJoinParams): string[] => {
  const { factDateColumn = '', factDateType, factFilters, periodPreset = 'all_time', anchorMode } = params
  const table = sql.quoteQualifiedTable(params.factSchema, params.factTable)
  if (periodPreset !== 'all_time' && isWindowed(params))
    return [
      named(
        'anchor',
        sql.anchorQuery(table, {
          dateColumn: factDateColumn,
          dateType: factDateType,
          anchorMode,
          filters: factFilters,
        }),
      ),
      named('bounds', sql.boundsQuery(periodPreset)),
    ]
  if (!hasDatedTargets(params)) return []
  const date = sql.quoteIdent(factDateColumn)
  const days = select(
    `${sql.monthStartExpr(`MIN(${sql.dayExpr(date, factDateType)})`)} AS cur_start`,
    `${sql.latestDayExpr(date, factDateType)} AS cur_end`,
  )
  return [named('bounds', [...days, `FROM ${table}`, ...where(sql.buildFilterClause(factFilters))])]
}

const writeFacts = (sql: SqlWriter, params: CategoryTargetJoinParams): string => {
  const { factAggregation, factDateColumn, factDateType, factPerspectiveColumn, factFilters } = params
  const column = (name: string) => `f.${sql.quoteIdent(name)}`
  const day = hasText(factDateColumn) && sql.dayExpr(column(factDateColumn), factDateType)
  const key = column(params.factKeyColumn)
  const value = column(params.factValueColumn)
  const perspective = hasText(factPerspectiveColumn)
    ? `MAX(${column(factPerspectiveColumn)})`
    : sql.quoteSqlString(DEFAULT_PERSPECTIVE)
  const filtered = where(sql.buildFilterClause(factFilters, 'f'))
  const facts = (actual: string, prior: string, date: string, ...clauses: string[]) =>
    named('fact_agg', [
      ...select(
        `${key} AS metric_key`,
        `${perspective} AS fact_perspective`,
        `${actual} AS actual_val`,
        `${prior} AS prior_val`,
        `${date} AS period_date`,
      ),
      `FROM ${sql.quoteQualifiedTable(params.factSchema, params.factTable)} f`,
      ...clauses,
    ])

  if (day && isWindowed(params)) {
    const { actual, prior } = sql.compare(factAggregation, value, day, JOINED_BOUNDS)
    return facts(actual, prior, 'b.cur_end', 'CROSS JOIN bounds b', ...filtered, `GROUP BY ${key}, b.cur_end`)
  }
  const date = day ? `MAX(${day})` : sql.currentDateExpr
  const actual = sql.buildAggregationExpr(factAggregation, value)
  return facts(actual, sql.castFloatExpr('NULL'), date, ...filtered, `GROUP BY ${key}`)
}

/**
 * The target table with the month of each target, the months since the one before, and the day from which it counts. The
 * only date in a month stands for all of it, be it the first or the last.
 */
const dateTargets = (sql: SqlWriter, table: string, key: string, day: string): string[] => {
  const inMonth = `OVER (PARTITION BY ${key}, tgt.scorecard_month)`
  const start = sql.monthStartExpr('tgt.scorecard_day')
  return [
    'FROM (',
    '  SELECT tgt.*,',
    `    CASE WHEN MIN(tgt.scorecard_day) ${inMonth} = MAX(tgt.scorecard_day) ${inMonth} THEN ${start} ELSE tgt.scorecard_day END AS scorecard_start,`,
    `    NULLIF(tgt.scorecard_month - LAG(tgt.scorecard_month) OVER (PARTITION BY ${key} ORDER BY tgt.scorecard_month), 0) AS scorecard_months`,
    `  FROM (SELECT tgt.*, ${day} AS scorecard_day, ${sql.monthNumberExpr(day)} AS scorecard_month FROM ${table} tgt) tgt`,
    ') tgt',
    'CROSS JOIN bounds b',
  ]
}

const IN_PERIOD = 'tgt.scorecard_start BETWEEN b.cur_start AND b.cur_end'

/** Whether the targets in the period are for just its months: a quarter has no part in the target of a year. */
const fillPeriod = (sql: SqlWriter): string => {
  const [first, last] = ['b.cur_start', 'b.cur_end'].map(sql.monthNumberExpr)
  const month = `CASE WHEN ${IN_PERIOD} THEN tgt.scorecard_month END`
  // A key with a single target follows the others.
  const length = 'COALESCE(MIN(tgt.scorecard_months), MIN(MIN(tgt.scorecard_months)) OVER ())'
  return `COUNT(DISTINCT ${month}) * ${length} = ${last} - ${first} + 1 AND (MIN(${month}) = ${first} OR MAX(${month}) = ${last})`
}

const writeTargets = (sql: SqlWriter, params: CategoryTargetJoinParams): string => {
  const { factAggregation, targetDateColumn = '', targetDateType } = params
  const column = (name: string) => `tgt.${sql.quoteIdent(name)}`
  const key = column(params.targetKeyColumn)
  const table = sql.quoteQualifiedTable(params.targetSchema, params.targetTable)
  const isDated = hasDatedTargets(params)
  // Targets of an average are averaged, too, but those of a count are added up.
  const aggregation = SUMS.includes(factAggregation) ? 'SUM' : factAggregation
  const text = (name: string | undefined, otherwise: string) =>
    hasText(name) ? sql.buildAggregationExpr('MAX', column(name)) : otherwise
  const figure = (name: string) =>
    isDated
      ? `CASE WHEN ${fillPeriod(sql)} THEN ${sql.buildAggregationExpr(aggregation, column(name), IN_PERIOD)} END`
      : sql.buildAggregationExpr(aggregation, column(name))
  return named('target_agg', [
    ...select(
      `${key} AS metric_key`,
      `${text(params.targetMetricNameColumn, key)} AS target_metric_name`,
      `${text(params.targetPerspectiveColumn, 'NULL')} AS target_perspective`,
      `${figure(params.targetValueColumn)} AS target_val`,
      `${hasText(params.targetPriorColumn) ? figure(params.targetPriorColumn) : sql.castFloatExpr('NULL')} AS target_prior_val`,
    ),
    ...(isDated
      ? dateTargets(sql, table, key, sql.dayExpr(column(targetDateColumn), targetDateType))
      : [`FROM ${table} tgt`]),
    `GROUP BY ${[key, ...(isDated ? ['b.cur_start', 'b.cur_end'] : [])].join(', ')}`,
  ])
}
