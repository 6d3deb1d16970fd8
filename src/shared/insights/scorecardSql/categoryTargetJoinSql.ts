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
    `WITH ${[...writeFacts(sql, params), writeTargets(sql, params)].join(',\n')}`,
    ...sql.selectRow({
      name: `COALESCE(t.target_metric_name, ${driveFromTargets ? 't' : 'f'}.metric_key)`,
      perspective: hasPerspectives
        ? `COALESCE(t.target_perspective, f.fact_perspective, ${perspective})`
        : perspective,
      actual: driveFromTargets ? 'COALESCE(f.actual_val, 0)' : 'f.actual_val',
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

const writeFacts = (sql: SqlWriter, params: CategoryTargetJoinParams): string[] => {
  const { factAggregation, factDateColumn, factPerspectiveColumn, factFilters, periodPreset } = params
  const table = sql.quoteQualifiedTable(params.factSchema, params.factTable)
  const column = (name: string) => `f.${sql.quoteIdent(name)}`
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
      `FROM ${table} f`,
      ...clauses,
    ])

  if (!hasText(factDateColumn) || !periodPreset || periodPreset === 'all_time') {
    const date = hasText(factDateColumn)
      ? sql.castDateExpr(`MAX(${column(factDateColumn)})`)
      : sql.currentDateExpr
    return [
      facts(
        sql.buildAggregationExpr(factAggregation, value),
        sql.castFloatExpr('NULL'),
        date,
        ...filtered,
        `GROUP BY ${key}`,
      ),
    ]
  }
  const { actual, prior } = sql.compare(factAggregation, value, column(factDateColumn), JOINED_BOUNDS)
  return [
    named('anchor', sql.anchorQuery(table, factDateColumn, params.anchorMode, factFilters)),
    named('bounds', sql.boundsQuery(periodPreset)),
    facts(actual, prior, 'b.cur_end', 'CROSS JOIN bounds b', ...filtered, `GROUP BY ${key}, b.cur_end`),
  ]
}

const writeTargets = (sql: SqlWriter, params: CategoryTargetJoinParams): string => {
  const column = (name: string) => `tgt.${sql.quoteIdent(name)}`
  const key = column(params.targetKeyColumn)
  const optional = (aggregation: 'MAX' | 'SUM', name: string | undefined, otherwise: string) =>
    hasText(name) ? sql.buildAggregationExpr(aggregation, column(name)) : otherwise
  return named('target_agg', [
    ...select(
      `${key} AS metric_key`,
      `${optional('MAX', params.targetMetricNameColumn, key)} AS target_metric_name`,
      `${optional('MAX', params.targetPerspectiveColumn, 'NULL')} AS target_perspective`,
      `${sql.buildAggregationExpr('SUM', column(params.targetValueColumn))} AS target_val`,
      `${optional('SUM', params.targetPriorColumn, sql.castFloatExpr('NULL'))} AS target_prior_val`,
    ),
    `FROM ${sql.quoteQualifiedTable(params.targetSchema, params.targetTable)} tgt`,
    `GROUP BY ${key}`,
  ])
}
