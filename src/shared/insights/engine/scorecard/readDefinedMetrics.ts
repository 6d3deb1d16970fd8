/*
 * Reads the actual, prior, target and trend of each enabled metric from the sources that its
 * bindings name. For rows, the path leads from a loaded source or its summary through the filters
 * to the days of the metric's period; a worksheet metric reads cells instead. Nothing is loaded
 * here: a source that is absent from `resolvedSources` gives an error. The prior is read before
 * the target, which may be a percentage change from it. Errors travel beside the values, and
 * `readFigures` decides which of them reach the reading.
 */
import type { RowValues } from '@/shared/data/cellValue'
import type { CrossFilter } from '@/shared/insights/crossFilter'
import { filterRows } from '@/shared/insights/engine/rows/filterRows'
import { findTexts } from '@/shared/insights/engine/rows/findTexts'
import { followCrossFilters } from '@/shared/insights/engine/rows/followCrossFilters'
import { findFilterProblem } from '@/shared/insights/engine/rows/readTexts'
import type { InsightFilter } from '@/shared/insights/insightFilter'
import type {
  ScorecardPriorBinding,
  ScorecardTargetBinding,
} from '@/shared/insights/scorecard/scorecardBindings'
import type { ScorecardConfig } from '@/shared/insights/scorecard/scorecardConfig'
import type { ScorecardMetric } from '@/shared/insights/scorecard/scorecardMetric'
import type {
  ScorecardCellRef,
  ScorecardMetricSource,
} from '@/shared/insights/scorecard/scorecardMetricSource'
import type { ScorecardDateWindow } from '@/shared/insights/scorecard/scorecardPeriod'
import { parseQualifiedCellRef } from '@/shared/worksheets/references'
import { buildSparklineFromDateRows, type ScorecardSparklinePoint } from './buildSparklineFromDateRows'
import { filterRowsByDateWindow } from './dateWindow'
import { finiteOrNull } from './metricMath'
import {
  aggregateColumn,
  evaluateWorksheetCellScalar,
  findMissingColumn,
  type ReadNumber,
  toRowFilters,
  unreadable,
} from './metricSources'
import { endWithActual } from './rowDays'
import type { MetricReading } from './scorecardResult'
import { settlePercentages } from './settlePercentages'
import {
  findSummaryRows,
  makeScorecardSourceJobKey,
  type ScorecardSources,
  withLoadedFilters,
} from './sourcePlan'
import { type FieldBinding, listPlans } from './tableSummary'

interface MetricInputs {
  /** After the insight's filters, and those of selections. */
  primaryRows: RowValues[]
  primaryColumns: { name: string }[]
  /**
   * Undefined unless rows are missing. `evaluateMetricMath` gives no verdict on figures for which
   * it is set.
   */
  primaryCutAtRows: number | undefined
  /**
   * Looked up by the key that `makeScorecardSourceJobKey` makes of a source.
   */
  resolvedSources: ScorecardSources
  crossFilters: CrossFilter[]
}

interface LoadedRows {
  /** Of all periods. */
  all: RowValues[]
  columns: readonly { name: string }[]
  error?: string
  cutAtRows?: number
  /** The selected fields that the source lacks. */
  unfollowed?: string[]
}

interface SourceRows extends LoadedRows {
  /**
   * The part of `all` within the period, or `all` itself without one. Both are kept, since trends
   * and prior periods need days from before the period.
   */
  windowed: RowValues[]
}

type Read = ReadNumber & Pick<SourceRows, 'cutAtRows' | 'unfollowed'>
/**
 * `comparedWithPrior` is set only by a previous period, which measures its own current value.
 */
type Prior = Read & Pick<MetricReading, 'comparedWithPrior'>
type Goal = Read & Pick<MetricReading, 'bandMin' | 'bandMax'>

/**
 * Without columns, no column is reported missing, so an error given along with it stays the only
 * one.
 */
const NO_ROWS: SourceRows = { all: [], windowed: [], columns: [] }
const NOTHING: Read = { value: null }

const labelOf = (source: ScorecardMetricSource): string => {
  switch (source.kind) {
    case 'primary_dataset':
      return 'Primary Dataset'
    case 'saved_query':
      return source.nameSnapshot
    case 'worksheet_cell':
      return source.worksheetNameSnapshot || 'Worksheet'
    default:
      return source.tableName
  }
}

/**
 * Only these two kinds of source carry a period of their own; a saved query is taken whole.
 */
const dateWindowOf = (source: ScorecardMetricSource): ScorecardDateWindow | undefined =>
  source.kind === 'primary_dataset' || source.kind === 'table' ? source.dateWindow : undefined

/** What is to surpass the period before is measured over the period that follows it. */
export const findPeriod = ({
  actualSource,
  targetBinding,
  priorBinding,
}: ScorecardMetric): ScorecardDateWindow | undefined =>
  targetBinding.kind === 'prior_percent' && priorBinding?.kind === 'previous_period'
    ? priorBinding
    : dateWindowOf(actualSource)

export const leaveOutPlans = (rows: RowValues[], metric: ScorecardMetric): RowValues[] => {
  const { actualSource: source, priorBinding: prior } = metric
  if (source.kind === 'worksheet_cell') return rows
  // The dates are those of the metric's period, else of the previous period it is compared with,
  // else of the source itself.
  const period = findPeriod(metric) ?? (prior?.kind === 'previous_period' ? prior : source)
  return endWithActual(rows, period.dateField ?? '', source.valueField, listPlans(metric).length > 0)
}

const narrow = (
  rows: RowValues[],
  source: ScorecardMetricSource,
  columns: LoadedRows['columns'],
  selected: InsightFilter[] = [],
): LoadedRows => {
  // The source's own filters and those of selections apply together: a row must pass both.
  const filters = [...('filters' in source ? toRowFilters(source.filters) : []), ...selected]
  // A filter with a problem leaves no rows. Going on without it would give a number for rows that
  // it was meant to keep out.
  const error = findFilterProblem(rows, filters)
  return { all: error ? [] : filterRows(rows, filters), columns, error }
}

const cutToPeriod = (rows: LoadedRows, period: ScorecardDateWindow | undefined): SourceRows => {
  const { all, columns } = rows
  // Without a period both lists are the same one, so neither may be changed in place.
  if (!period) return { ...rows, windowed: all }
  // An error from reading the rows goes before a missing date column, which may merely follow from
  // it.
  const { dateField, preset, anchorMode } = period
  return {
    ...rows,
    windowed: filterRowsByDateWindow(all, dateField, preset, anchorMode),
    error: rows.error ?? findMissingColumn(columns, dateField),
  }
}

/** `failed` begins the message when the failure has none of its own. */
const readRows = (source: ScorecardMetricSource, inputs: MetricInputs, failed: string): LoadedRows => {
  const { crossFilters, resolvedSources, primaryColumns } = inputs
  // The primary rows come with the selections applied, so only the names of unfollowed fields are
  // taken here; filters for them aren't added again.
  if (source.kind === 'primary_dataset')
    return {
      ...narrow(inputs.primaryRows, source, primaryColumns),
      cutAtRows: inputs.primaryCutAtRows,
      unfollowed: followCrossFilters(primaryColumns, crossFilters).unfollowed,
    }
  // A source that isn't there and one that has failed both give an error. A result that holds no
  // dataset gives no rows and no error.
  const result = resolvedSources[makeScorecardSourceJobKey(source)]
  if (!result) return { ...NO_ROWS, error: `Source "${labelOf(source)}" not loaded` }
  if (!result.ok) return { ...NO_ROWS, error: result.error || `${failed} "${labelOf(source)}"` }
  if (!('dataset' in result)) return NO_ROWS
  const { columns, rows, truncated } = result.dataset
  // Selections are matched to this source's own columns. A field that it lacks doesn't fail the
  // read but is passed on as unfollowed.
  const { filters, unfollowed } = followCrossFilters(columns, crossFilters)
  // The count of rows loaded, before any filter: 1,000 loaded rows of which 40 remain still give
  // 1,000.
  const cutAtRows = truncated ? rows.length : undefined
  return { ...narrow(rows, withLoadedFilters(source, result), columns, filters), cutAtRows, unfollowed }
}

/** The rows of a table that is too large to be read, summed up by its database. */
const readSummary = (
  metric: ScorecardMetric,
  { resolvedSources, crossFilters }: MetricInputs,
): LoadedRows | undefined => {
  const rows = findSummaryRows(metric, resolvedSources, crossFilters)
  const table = resolvedSources[makeScorecardSourceJobKey(metric.actualSource)]
  // Undefined sends `readOwnRows` on to the plain rows, where a missing or failed source gets its
  // message.
  if (!rows || !table?.ok || !('dataset' in table)) return undefined
  const { columns } = table.dataset
  const { filters, unfollowed } = followCrossFilters(columns, crossFilters)
  // The summary is filtered like plain rows, but sets no `cutAtRows`: it takes the place of rows
  // that may have been cut.
  return { ...narrow(rows, withLoadedFilters(metric.actualSource, table), columns, filters), unfollowed }
}

const readCell = (
  cell: ScorecardCellRef,
  { resolvedSources, crossFilters }: MetricInputs,
  name = cell.worksheetId,
): Read => {
  // The kind is set last, so that a binding and a source that point to the same cell look up their
  // result in the same way.
  const result = resolvedSources[makeScorecardSourceJobKey({ ...cell, kind: 'worksheet_cell' })]
  // A cell has no columns, so selections are checked against an empty list and their fields
  // reported as unfollowed. A result without a workbook becomes an error in
  // `evaluateWorksheetCellScalar`.
  if (result?.ok)
    return {
      ...evaluateWorksheetCellScalar('workbook' in result ? result.workbook : null, cell),
      unfollowed: followCrossFilters([], crossFilters).unfollowed,
    }
  return unreadable(result?.error || `Worksheet "${name}" not loaded`)
}

const readField = (binding: FieldBinding, own: SourceRows, inputs: MetricInputs): Goal => {
  const { field, aggregation, sourceOverride, bandMinField, bandMaxField } = binding
  // A source of its own is read and cut to that source's period. Without one, the field is taken
  // from the metric's own rows, already cut to the metric's period.
  const { windowed, columns, cutAtRows, unfollowed, ...read } = sourceOverride
    ? cutToPeriod(readRows(sourceOverride, inputs, 'Failed to query'), dateWindowOf(sourceOverride))
    : own
  const error = read.error ?? findMissingColumn(columns, field, bandMinField, bandMaxField)
  // Bounds are averaged unless told otherwise, while the value is summed. A bound of 10 repeated
  // on three rows thus stays 10 and doesn't become 30.
  const bound = (column?: string) => (column ? aggregateColumn(windowed, column, aggregation ?? 'AVG') : null)
  const value = aggregateColumn(windowed, field, aggregation)
  return { value, error, cutAtRows, unfollowed, bandMin: bound(bandMinField), bandMax: bound(bandMaxField) }
}

const readPrior = (
  binding: ScorecardPriorBinding | undefined,
  source: ScorecardMetricSource,
  own: SourceRows,
  inputs: MetricInputs,
): Prior => {
  switch (binding?.kind) {
    case 'static':
      return { value: finiteOrNull(binding.value) }
    case 'worksheet_cell':
      return readCell(binding, inputs)
    case 'query_field':
      return readField(binding, own, inputs)
    case 'previous_period': {
      // A single cell has no dates, so there is no earlier period to take.
      if (source.kind === 'worksheet_cell') return NOTHING
      const { dateField, preset, anchorMode } = binding
      // Both periods are cut from `own.all`; the windowed rows may already lack the earlier days.
      const rowsOf = (isPriorPeriod: boolean) =>
        filterRowsByDateWindow(own.all, dateField, preset, anchorMode, isPriorPeriod)
      const aggregate = (rows: RowValues[]) => aggregateColumn(rows, source.valueField, source.aggregation)
      // The current value is measured by the binding's own period, as the actual may cover another
      // one. A month to date is then compared with the same days of the month before, not with a
      // whole year.
      return { value: aggregate(rowsOf(true)), comparedWithPrior: aggregate(rowsOf(false)) }
    }
    default:
      return NOTHING
  }
}

const readTarget = (
  binding: ScorecardTargetBinding,
  prior: number | null,
  own: SourceRows,
  inputs: MetricInputs,
): Goal => {
  switch (binding.kind) {
    case 'static': {
      const { value, bandMin, bandMax } = binding
      // Here too, anything but a finite number counts as missing.
      return { value: finiteOrNull(value), bandMin: finiteOrNull(bandMin), bandMax: finiteOrNull(bandMax) }
    }
    case 'prior_percent': {
      const [change, tolerance] = [
        finiteOrNull(binding.deltaPercent),
        finiteOrNull(binding.bandTolerancePercent),
      ]
      // Without a prior or a change there is no target, and no error either.
      if (prior === null || change === null) return NOTHING
      // A loss is to shrink, not to grow.
      const value = prior + (Math.abs(prior) * change) / 100
      if (tolerance === null) return { value }
      // A prior of 100 with a change of 10 % and a tolerance of 5 % gives a target of 110 and a
      // band from 104.5 to 115.5. The absolute value keeps the lower bound below the target when
      // that is negative.
      const reach = (Math.abs(value) * tolerance) / 100
      return { value, bandMin: value - reach, bandMax: value + reach }
    }
    case 'query_field':
      return readField(binding, own, inputs)
    case 'worksheet_cell': {
      // The bounds lie on the sheet of the target, which its reference may name.
      const sheetName = parseQualifiedCellRef(binding.cellA1)?.sheetName ?? binding.sheetName
      // Only the value of a bound is kept: one that is absent or can't be read is null, and then
      // there is no band.
      const bound = (cellA1?: string) =>
        cellA1 ? readCell({ ...binding, sheetName, cellA1 }, inputs).value : null
      return {
        ...readCell(binding, inputs),
        bandMin: bound(binding.bandMinCellA1),
        bandMax: bound(binding.bandMaxCellA1),
      }
    }
    default:
      return NOTHING
  }
}

const readTrend = (
  { actualSource: source, trendBinding: trend }: ScorecardMetric,
  { all, windowed }: SourceRows,
): ScorecardSparklinePoint[] => {
  if (source.kind === 'worksheet_cell') return []
  const { valueField, aggregation = 'SUM' } = source
  // A trend by dates draws on the rows of all periods, so that it can reach back beyond the
  // current one.
  if (trend?.kind === 'date_field') {
    return buildSparklineFromDateRows(
      all,
      trend.dateField,
      valueField,
      aggregation,
      trend.granularity,
      trend.maxPoints,
    )
  }
  // Without a binding, or without rows for its columns, the trend follows the dates of the source
  // itself.
  if (trend?.kind !== 'period_columns' || windowed.length === 0) {
    return buildSparklineFromDateRows(all, source.dateField, valueField, aggregation)
  }
  // Each column is one point, summed over the rows of the period. A column without a value is left
  // out, and the others keep their labels, which go by the position in `trend.columns`.
  const points = trend.columns.flatMap((column, index) => {
    const value = finiteOrNull(aggregateColumn(windowed, column))
    return value === null ? [] : [{ label: trend.labels?.[index] ?? column, value }]
  })
  // A single point makes no line, so it counts as no trend.
  return points.length < 2 ? [] : points
}

const readOwnRows = (metric: ScorecardMetric, inputs: MetricInputs): SourceRows => {
  // A summary is preferred where there is one, as the plain rows of such a table are incomplete.
  const rows = readSummary(metric, inputs) ?? readRows(metric.actualSource, inputs, 'Query failed for')
  // Plans must go before the cut: a period that ends on the latest date in the rows would
  // otherwise take its end from a planned day.
  return cutToPeriod({ ...rows, all: leaveOutPlans(rows.all, metric) }, findPeriod(metric))
}

/** Only its actual and its target can fail a metric. */
const readFigures = (metric: ScorecardMetric, inputs: MetricInputs) => {
  const { actualSource: source, format, unitSuffix } = metric
  const isCell = source.kind === 'worksheet_cell'
  // A cell has no rows, yet its prior or target may still name a field. With `NO_ROWS` such a
  // field finds nothing, unless it has a source of its own.
  const own = isCell ? NO_ROWS : readOwnRows(metric, inputs)
  const actual: Read = isCell
    ? readCell(source, inputs, labelOf(source))
    : {
        ...own,
        value: aggregateColumn(own.windowed, source.valueField, source.aggregation),
        error: own.error ?? findMissingColumn(own.columns, source.valueField),
      }
  // Without an actual there is nothing to judge, so the prior and target aren't read at all.
  if (actual.error) return { actual: null, target: null, prior: null, sparkline: [], error: actual.error }

  // The order matters: a `prior_percent` target is worked out from the prior's value.
  const prior = readPrior(metric.priorBinding, source, own, inputs)
  const target = readTarget(metric.targetBinding, prior.value, own, inputs)
  const figures = {
    actual: actual.value,
    prior: prior.value,
    target: target.value,
    bandMin: target.bandMin,
    bandMax: target.bandMax,
  }
  // A failed target keeps the figures but drops the trend, and a failed prior merely stays null.
  // Rows missing from any of the three reads mark the whole metric as cut, by the first count
  // found in the order actual, target, prior.
  return {
    ...figures,
    format: settlePercentages({ ...figures, format, unitSuffix }, own.all, isCell ? '' : source.valueField),
    comparedWithPrior: prior.comparedWithPrior,
    sparkline: target.error ? [] : readTrend(metric, own),
    error: target.error,
    cutAtRows: actual.cutAtRows ?? target.cutAtRows ?? prior.cutAtRows,
    unfollowed: [actual, target, prior].flatMap((read) => read.unfollowed ?? []),
    leftOut: isCell ? undefined : findTexts(own.windowed, source.valueField, source.aggregation)?.note,
  }
}

/** The metrics that are defined one by one, each read from sources of its own. It can pause after each of them. */
export function* readDefinedMetrics(
  { metrics = [], perspectives = [], defaultFormat }: ScorecardConfig,
  inputs: MetricInputs,
): Generator<undefined, MetricReading[]> {
  const readings: MetricReading[] = []
  // The scorecard's format is filled in before reading, since `readFigures` settles percentages by
  // it.
  for (const { format = defaultFormat, ...unformatted } of metrics) {
    const metric = { ...unformatted, format }
    const { enabled, actualSource, targetBinding, priorBinding, trendBinding, ...described } = metric
    // A disabled metric gives neither a reading nor a pause.
    if (!enabled) continue
    const perspective = perspectives.find(({ id }) => id === metric.perspectiveId)
    // The figures are spread after the description, so that the settled format replaces the
    // defined one. A metric whose perspective isn't found goes under General.
    readings.push({
      ...described,
      ...readFigures(metric, inputs),
      perspectiveId: perspective?.id ?? 'persp-general',
      perspectiveName: perspective?.name ?? 'General',
      sourceLabel: labelOf(actualSource),
    })
    // Nothing is handed over here; the pause lets the caller do other work in between.
    yield
  }
  // The readings are the generator's return value: a `for...of` loop would lose them, so the
  // caller must take the value of the last `next()` or use `yield*`.
  return readings
}
