/*
 * Turns the builder's choices into SQL, or into the message that says what is still missing. The
 * chosen template's choices are checked against the catalog, joined with schema, table and column
 * facts, and handed to `generateScorecardSql`. The checks throw, and `previewSql` turns whatever
 * is thrown into a failure, so its callers get a result instead of an exception.
 */
import type { CatalogTable } from '@/shared/data/schemaCatalog'
import type { SqlDialect } from '@/shared/data/sqlDialect'
import { extractErrorMessage } from '@/shared/errorMessage'
import type { PopMetricRow } from '@/shared/insights/scorecard/scorecardBuilderState'
import { generateScorecardSql } from '@/shared/insights/scorecardSql/generateScorecardSql'
import type { ScorecardSqlSpec } from '@/shared/insights/scorecardSql/scorecardSqlSpec'
import { hasText } from '@/shared/insights/scorecardSql/sqlWriter'
import type { Failure } from '@/shared/outcome'
import {
  type BuilderChoices,
  findTable,
  type JoinChoices,
  type PopChoices,
  type Tables,
  type UnionChoices,
} from './builderChoices'

export type SqlPreview = { ok: true; sql: string } | Failure

/** The statement of the chosen template, or what is still to be picked. */
export const previewSql = (
  { templateKind, pop, union, join }: Omit<BuilderChoices, 'title'>,
  tables: Tables,
  dialect: SqlDialect,
): SqlPreview => {
  // Functions rather than finished specs: only the chosen template is checked, so gaps in the
  // other two don't matter, and its errors are thrown inside the `try`.
  const toSpec = {
    period_over_period: () => toPopSpec(pop, tables),
    multi_metric_union: () => toUnionSpec(union, tables),
    category_target_join: () => toJoinSpec(join, tables),
  }[templateKind]
  try {
    return { ok: true, sql: generateScorecardSql(dialect, toSpec()) }
  } catch (error) {
    return { ok: false, error: extractErrorMessage(error) || 'Unable to generate Scorecard SQL.' }
  }
}

export const parseOptionalNumber = (text: string): number | undefined => {
  // "1,200" becomes 1200.
  const number = Number(text.replaceAll(',', ''))
  // `Number` reads empty text as 0, so without the text check an empty field would become a target
  // of 0.
  return hasText(text) && Number.isFinite(number) ? number : undefined
}

/** Rows that are still being filled in are left out. */
const toMetrics = <Row extends PopMetricRow>(rows: Row[], whenNone: string) => {
  // Names are trimmed, but a column keeps its spaces, since it must be spelled as in the catalog.
  const metrics = rows
    .filter(({ metricName, valueColumn }) => hasText(metricName) && hasText(valueColumn))
    .map((row) => ({
      ...row,
      metricName: row.metricName.trim(),
      targetValue: parseOptionalNumber(row.targetValueStr),
    }))
  if (metrics.length === 0) throw new Error(whenNone)
  const names = metrics.map(({ metricName }) => metricName)
  // Finds the first name that already stands further up. It compares trimmed names and minds case,
  // so " Sales " repeats "Sales" but "sales" doesn't.
  const repeated = names.find((name, index) => names.indexOf(name) < index)
  if (repeated) throw new Error(`Two metrics are named "${repeated}". Give each a name of its own.`)
  return metrics
}

/**
 * Undefined if no date column is chosen or the table lacks it. Only a column whose days can't be
 * read is an error, so templates with an optional date can call this too.
 */
const findDateType = ({ columns }: CatalogTable, dateColumn: string): string | undefined => {
  const column = columns.find(({ name }) => name === dateColumn)
  if (column?.hasUnreadDays)
    throw new Error(
      `SQL can't compare the dates in "${dateColumn}": they aren't written like 2026-12-27. Select another column.`,
    )
  return column?.dataType
}

/**
 * A column that isn't in the table counts as one that may be empty.
 */
const isAlwaysFilled = ({ columns }: CatalogTable, valueColumn: string): boolean =>
  columns.some(({ name, nullable }) => name === valueColumn && !nullable)

/**
 * The checks run from the table down to the rows, so the message names the first thing to pick.
 */
const toPopSpec = (pop: PopChoices, tables: Tables): ScorecardSqlSpec => {
  const table = findTable(tables, pop.tableFullName)
  if (!table) throw new Error('Select a source table to generate SQL.')
  if (!hasText(pop.dateColumn)) throw new Error('Select a Date Column for period-over-period comparison.')
  // Added while the table is at hand; `toMetrics` carries extra fields along.
  const rows = pop.metrics.map((row) => ({ ...row, isAlwaysFilled: isAlwaysFilled(table, row.valueColumn) }))
  const metrics = toMetrics(rows, 'Add at least one metric row with a Metric Name and Value Column.')
  // `metrics` must come after the spread, which still holds the unfinished rows.
  return {
    templateKind: 'period_over_period',
    params: {
      ...pop,
      dateType: findDateType(table, pop.dateColumn),
      schema: table.schema,
      tableName: table.name,
      metrics,
    },
  }
}

const toUnionSpec = (union: UnionChoices, tables: Tables): ScorecardSqlSpec => {
  // Each row looks up its own table, as the rows of a union may come from different ones.
  const rows = union.metrics.flatMap((row) => {
    const table = findTable(tables, row.tableFullName)
    // A row without a known table is skipped quietly. The message below appears only if no
    // finished row is left.
    if (!table) return []
    return {
      ...row,
      isAlwaysFilled: isAlwaysFilled(table, row.valueColumn),
      dateType: findDateType(table, row.dateColumn),
      schema: table.schema,
      tableName: table.name,
      priorValue: parseOptionalNumber(row.priorValueStr),
    }
  })
  const metrics = toMetrics(rows, 'Add at least one metric row with a Table, Metric Name, and Value Column.')
  return { templateKind: 'multi_metric_union', params: { metrics } }
}

const toJoinSpec = (join: JoinChoices, tables: Tables): ScorecardSqlSpec => {
  const facts = findTable(tables, join.factTableFullName)
  const targets = findTable(tables, join.targetTableFullName)
  if (!facts || !targets)
    throw new Error('Select both a Fact Table and a Target Table to build the join query.')
  // The two date columns aren't required here.
  if (
    ![join.factKeyColumn, join.factValueColumn, join.targetKeyColumn, join.targetValueColumn].every(hasText)
  )
    throw new Error('Select Join Key and Value columns for both Fact and Target tables.')
  return {
    templateKind: 'category_target_join',
    params: {
      ...join,
      isFactAlwaysFilled: isAlwaysFilled(facts, join.factValueColumn),
      factDateType: findDateType(facts, join.factDateColumn),
      targetDateType: findDateType(targets, join.targetDateColumn),
      factSchema: facts.schema,
      factTable: facts.name,
      targetSchema: targets.schema,
      targetTable: targets.name,
    },
  }
}
