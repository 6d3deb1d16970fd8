/*
 * Writes one SELECT that sets the aggregated facts of each key beside its aggregated targets. The
 * query is a chain of named subqueries: where a period or dated targets need them, `anchor` and
 * `bounds` come first, then `fact_agg`, then the targets, which take their days from the same
 * bounds. Two predicates, `isWindowed` and `hasDatedTargets`, decide which of these are written,
 * and the writers must agree on them, since a reference to unwritten bounds would make the query
 * fail. The final join keeps all keys of one side, by default the targets.
 */
import type { Aggregation } from '@/shared/insights/aggregation'
import type { CategoryTargetJoinParams } from './scorecardSqlSpec'
import {
  CANONICAL_COLUMNS,
  DEFAULT_PERSPECTIVE,
  hasText,
  joinedBounds,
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

  // Driven from targets, a key with facts but no target drops out. Driven from facts, a target
  // without facts does.
  const { driveFromTargets = true } = params
  const hasPerspectives = hasText(params.targetPerspectiveColumn) || hasText(params.factPerspectiveColumn)
  const perspective = sql.quoteSqlString(DEFAULT_PERSPECTIVE)
  const { groupField, metricField } = CANONICAL_COLUMNS
  // The name falls back to the key of the driving side, because the other side's key is NULL where
  // the join finds no match.
  return [
    `WITH ${[...writeBounds(sql, params), writeFacts(sql, params), ...writeTargets(sql, params)].join(',\n')}`,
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

/**
 * For these, no rows means zero and targets add up. Averages and the like have neither property.
 */
const SUMS: Aggregation[] = ['SUM', 'COUNT', 'COUNT_DISTINCT']

/**
 * A preset without a date column on the facts has no effect: the facts are then aggregated over
 * all time.
 */
const isWindowed = ({ factDateColumn, periodPreset = 'all_time' }: CategoryTargetJoinParams): boolean =>
  hasText(factDateColumn) && periodPreset !== 'all_time'

/**
 * Both dates are needed, because the targets are cut to days that are derived from the facts. With
 * a target date alone, all targets of a key are aggregated into one.
 */
const hasDatedTargets = ({ factDateColumn, targetDateColumn }: CategoryTargetJoinParams): boolean =>
  hasText(factDateColumn) && hasText(targetDateColumn)

/** The days of the facts, which the targets keep to. Of all time, they begin with the month of the first fact. */
const writeBounds = (sql: SqlWriter, params: CategoryTargetJoinParams): string[] => {
  const { factDateColumn = '', factDateType, factFilters, periodPreset = 'all_time', anchorMode } = params
  // Without bounds, neither `writeFacts` nor `writeTargets` refers to `b` or `a`, as they ask the
  // same two predicates.
  if (!isWindowed(params) && !hasDatedTargets(params)) return []
  const table = sql.quoteQualifiedTable(params.factSchema, params.factTable)
  // This case gets here only with dated targets. It ends on the latest data whatever `anchorMode`
  // says.
  const isOfAllTime = periodPreset === 'all_time'
  const anchor = sql.anchorQuery(table, {
    dateColumn: factDateColumn,
    dateType: factDateType,
    valueColumns: [params.isFactAlwaysFilled ? '' : params.factValueColumn],
    forTargets: hasDatedTargets(params),
    anchorMode: isOfAllTime ? 'latest_data' : anchorMode,
    filters: factFilters,
  })
  // With facts from 17 March 2023 to 9 June 2024, the bounds are 1 March 2023 and 9 June 2024.
  // There are no columns for a prior window, which is fine because `writeFacts` compares windows
  // only for other presets.
  const allDays = select(`${sql.monthStartExpr('first_day')} AS cur_start`, 'anchor_date AS cur_end')
  return [
    named('anchor', anchor),
    named('bounds', isOfAllTime ? [...allDays, 'FROM anchor'] : sql.boundsQuery(periodPreset)),
  ]
}

/**
 * Gives one row for each key in either of two shapes: actual and prior side by side for a window,
 * or a plain aggregate with a NULL prior.
 */
const writeFacts = (sql: SqlWriter, params: CategoryTargetJoinParams): string => {
  const { factAggregation, factDateColumn, factDateType, factPerspectiveColumn, factFilters } = params
  const column = (name: string) => `f.${sql.quoteIdent(name)}`
  const day = hasText(factDateColumn) && sql.dayExpr(column(factDateColumn), factDateType)
  const key = column(params.factKeyColumn)
  const value = column(params.factValueColumn)
  // `MAX` keeps the grouping by key alone. A key with two perspectives gets the one that sorts
  // last instead of two rows, which would double its target in the join.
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

  // The days are not limited in the WHERE clause, since one pass over the rows serves both
  // windows. A key whose facts all lie outside them still keeps its row. `b.cur_end` is grouped by
  // because it is selected without an aggregate.
  if (day && isWindowed(params)) {
    const { actual, prior } = sql.compare(factAggregation, value, day, joinedBounds())
    return facts(actual, prior, 'b.cur_end', 'CROSS JOIN bounds b', ...filtered, `GROUP BY ${key}, b.cur_end`)
  }
  const date = day ? `MAX(${day})` : sql.currentDateExpr
  const actual = sql.buildAggregationExpr(factAggregation, value)
  // The cast gives the empty column a numeric type, so that it can stand in a `COALESCE` with the
  // targets' prior value.
  return facts(actual, sql.castFloatExpr('NULL'), date, ...filtered, `GROUP BY ${key}`)
}

/** Dated targets count by the month, and show if each month of the period has one. */
const writeTargets = (sql: SqlWriter, params: CategoryTargetJoinParams): string[] => {
  const { factAggregation, targetDateColumn = '', targetDateType, targetPriorColumn } = params
  const isSum = SUMS.includes(factAggregation)
  const column = (name: string) => `tgt.${sql.quoteIdent(name)}`
  const key = column(params.targetKeyColumn)
  const text = (name: string | undefined, otherwise: string) =>
    hasText(name) ? `MAX(${column(name)})` : otherwise
  // Takes the writer of the expression, not its result, so that a missing column gives a typed
  // NULL at both levels of aggregation.
  const prior = (write: (value: string) => string) =>
    hasText(targetPriorColumn) ? write(column(targetPriorColumn)) : sql.castFloatExpr('NULL')
  // Targets of an average are averaged, too, but those of a count are added up.
  const aggregate = (value: string, condition?: string) =>
    sql.buildAggregationExpr(isSum ? 'SUM' : factAggregation, value, condition)
  // Both shapes of the targets share these columns. Only `figure` differs: a plain aggregate for
  // undated targets, or the month's figure for dated ones.
  const targets = (figure: (value: string) => string) => [
    `${key} AS metric_key`,
    `${text(params.targetMetricNameColumn, key)} AS target_metric_name`,
    `${text(params.targetPerspectiveColumn, 'NULL')} AS target_perspective`,
    `${figure(column(params.targetValueColumn))} AS target_val`,
    `${prior(figure)} AS target_prior_val`,
  ]
  const from = `FROM ${sql.quoteQualifiedTable(params.targetSchema, params.targetTable)} tgt`
  if (!hasDatedTargets(params))
    return [named('target_agg', [...select(...targets(aggregate)), from, `GROUP BY ${key}`])]

  const day = sql.dayExpr(column(targetDateColumn), targetDateType)
  const month = sql.monthStartExpr(day)
  // Until a month is over by the calendar, daily facts are compared with the target for its days so far. Who bought on
  // its first days comes again, so a count of different customers doesn't grow with the days.
  const isRunning = `MAX(a.is_daily) = 1 AND ${sql.monthStartExpr(`MAX(${day})`)} = ${sql.monthStartExpr('b.cur_end')} AND b.cur_end >= ${sql.monthStartExpr(sql.currentDateExpr)}`
  // A single target of 300 for June, with daily facts up to 10 June and June still running, counts
  // as 300 * 10 / 30 = 100. If the month has several dates, those up to `b.cur_end` are added
  // instead, so no share is applied to them.
  const soFar =
    isSum && factAggregation !== 'COUNT_DISTINCT'
      ? ` * CASE WHEN ${isRunning} THEN ${sql.monthShareExpr('b.cur_end')} ELSE 1 END`
      : ''
  // The only date in a month stands for all of it, be it the first or the last.
  const ofMonth = (value: string) =>
    `CASE WHEN MIN(${day}) = MAX(${day}) THEN ${aggregate(value)}${soFar} ELSE ${aggregate(value, `${day} <= b.cur_end`)} END`
  // January to March 2024 gives 24291 - 24289 + 1 = 3 months, and the target counts only if three
  // months have one. A gap leaves it NULL, so that a partial target is not compared with full
  // facts.
  const [first, last] = ['b.cur_start', 'b.cur_end'].map(sql.monthNumberExpr)
  // `target_month` is the first of its month, so a period from 12 May to 10 June contains June but
  // not May. One month found against two spanned gives NULL.
  const inPeriod = 'm.target_month BETWEEN b.cur_start AND b.cur_end'
  // The target of a month without neighbours may be that of a quarter or a year.
  const isNear = `m.target_month >= ${sql.back('b.cur_start', 1, 'month')} AND ${sql.back('m.target_month', 1, 'month')} <= b.cur_end`
  // The second condition looks one month beyond both ends: a lone target for June, with none in
  // May or July, gives NULL. The CASE has no ELSE on purpose of that NULL.
  const ofPeriod = (value: string) =>
    [
      'CASE',
      `  WHEN COUNT(CASE WHEN ${inPeriod} THEN ${value} END) = ${last} - ${first} + 1`,
      `    AND COUNT(CASE WHEN ${isNear} THEN 1 END) > 1`,
      `  THEN ${aggregate(value, inPeriod)}`,
      'END',
    ].join('\n    ')
  // Two levels are needed, because whether a period is complete can be told only once each month
  // is a single row. No WHERE removes the months outside, so a key without a usable target stays,
  // with NULL.
  return [
    named('target_months', [
      ...select(`${month} AS target_month`, ...targets(ofMonth)),
      from,
      'CROSS JOIN anchor a',
      'CROSS JOIN bounds b',
      `GROUP BY ${key}, ${month}, b.cur_end`,
    ]),
    named('target_agg', [
      ...select(
        'm.metric_key',
        'MAX(m.target_metric_name) AS target_metric_name',
        'MAX(m.target_perspective) AS target_perspective',
        `${ofPeriod('m.target_val')} AS target_val`,
        `${prior(() => ofPeriod('m.target_prior_val'))} AS target_prior_val`,
      ),
      'FROM target_months m',
      'CROSS JOIN bounds b',
      'GROUP BY m.metric_key, b.cur_start, b.cur_end',
    ]),
  ]
}
