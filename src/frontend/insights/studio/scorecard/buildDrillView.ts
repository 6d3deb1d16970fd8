/*
 * Turns one metric of a scorecard into an unsaved insight that explains its figure: a calendar if
 * the metric's drill target asks for one, otherwise a decomposition tree. A metric defined in the
 * config is traced through its own source, and any other through the column bindings, where
 * metrics are rows of the data. Both traces end in the same `Figure`, so the last step needn't
 * know which kind it had. No state is shared; rows serve only to work out filters and periods, and
 * the draft carries a source with filters, never the rows.
 */
import { newDraft } from '@/frontend/insights/drafts/newDraft'
import type { RowValues } from '@/shared/data/cellValue'
import { filterRows } from '@/shared/insights/engine/rows/filterRows'
import { resolveDateWindowBounds } from '@/shared/insights/engine/scorecard/dateWindow'
import { applyScorecardPredicates, toRowFilters } from '@/shared/insights/engine/scorecard/metricSources'
import { findPeriod, leaveOutPlans } from '@/shared/insights/engine/scorecard/readDefinedMetrics'
import {
  findHeadlineDays,
  getHeadlineAggregation,
  groupByMetric,
  listFilterValues,
} from '@/shared/insights/engine/scorecard/readNamedMetrics'
import type { DateWindow } from '@/shared/insights/engine/scorecard/rowDays'
import type { ScorecardMetricResult } from '@/shared/insights/engine/scorecard/scorecardResult'
import { tableNameOf } from '@/shared/insights/engine/scorecard/sourcePlan'
import { formatIsoDay } from '@/shared/insights/engine/values/bucketValue'
import type { InsightFilter } from '@/shared/insights/insightFilter'
import type { InsightRecord } from '@/shared/insights/insightRecord'
import type { InsightSource } from '@/shared/insights/insightSource'
import type { ClassifiedField } from '@/shared/insights/recognition/classifiedField'
import type { ScorecardMetric } from '@/shared/insights/scorecard/scorecardMetric'
import type { ScorecardMetricSource } from '@/shared/insights/scorecard/scorecardMetricSource'
import type { ShelfItem } from '@/shared/insights/shelfItem'
import { hasOwnRows } from '@/shared/insights/source/hasOwnRows'
import { buildStarterCalendarConfig } from '@/shared/insights/starters/buildStarterCalendarConfig'
import { buildStarterDecompConfig } from '@/shared/insights/starters/buildStarterDecompConfig'

type Metric = Pick<ScorecardMetricResult, 'id' | 'name' | 'format' | 'drillTarget'>

/** What is known of the source that a metric reads. */
export interface DrillData {
  /**
   * For a defined metric these are the rows of its own source, which may differ from the
   * scorecard's main one.
   */
  rows: RowValues[]
  fields: ClassifiedField[]
  /** What selections on a dashboard add to the metric's own filters. */
  selected?: InsightFilter[]
}

/** How a metric's figure comes about, in the terms of an insight. */
interface Figure {
  /**
   * Must have rows of its own, or `buildDrillView` gives up.
   */
  source: InsightSource
  measure: ShelfItem
  /**
   * Kept apart from `period`, because the calendar takes these alone while the tree takes both.
   */
  filters: InsightFilter[]
  dateField?: string
  /** The filter of its period. */
  period: InsightFilter[]
  /** The column with the metrics' names, which explains nothing about a figure. */
  nameField?: string
}

/** Undefined if the metrics are rows of the data. */
export const findDefinition = (
  { scorecardConfig }: InsightRecord,
  metric: Pick<Metric, 'id'>,
): ScorecardMetric | undefined =>
  scorecardConfig?.mode === 'multi_metric'
    ? scorecardConfig.metrics?.find(({ id }) => id === metric.id)
    : undefined

/**
 * Gives a list so that callers can spread it: one filter for a known period, none otherwise.
 */
const within = (field: string | undefined, days: DateWindow | null | undefined): InsightFilter[] => {
  // A start that is NaN counts as no period, since it can't be written as a day. A start of 0 is
  // kept, because the check is on the window and not on its number.
  if (!field || !days || Number.isNaN(days.startMs)) return []
  const [min, max] = [days.startMs, days.endMs].map((day) => formatIsoDay(new Date(day)))
  return [{ id: 'metric-period', field, operator: 'between', min, max, enabled: true }]
}

/**
 * Finds the metric by its name, since a metric that is a row has no definition to look up by id.
 */
const traceNamedMetric = (
  insight: InsightRecord,
  { name }: Metric,
  rows: RowValues[],
): Figure | undefined => {
  const bindings = insight.scorecardConfig?.singleQueryBindings
  if (!bindings) return undefined
  const { metricField, actualField, dateField } = bindings
  // The insight's filters come first, so that the group and its period rest on the same rows that
  // the draft's filters will select.
  const allRows = filterRows(rows, insight.filters)
  const own = groupByMetric(allRows, metricField).get(name) ?? []
  // The values come from the group's rows instead of from `name`, so the filter matches what the
  // column really holds. A name without rows leaves an empty group.
  const values = listFilterValues(own, metricField)
  return {
    source: insight.source,
    measure: { field: actualField, aggregation: getHeadlineAggregation(bindings) },
    filters: [
      ...insight.filters,
      { id: `metric-name-${crypto.randomUUID()}`, field: metricField, operator: 'in', values, enabled: true },
    ],
    dateField,
    period: within(dateField, findHeadlineDays(own, allRows, bindings)),
    nameField: metricField,
  }
}

/** A metric covers its whole table, so its tree reads as many rows as the page can draw at once. */
const TABLE_ROWS = 100_000

/**
 * Undefined for kinds that aren't a table or a saved query, which makes the caller fall back on
 * the insight's own source.
 */
const toInsightSource = (source: ScorecardMetricSource): InsightSource | undefined => {
  if (source.kind === 'table') {
    // A limit of 0 counts as none: `maxRows` 0 becomes 100,000, while 500 stays 500.
    const { kind, schema, tableName, maxRows } = source
    return { kind, schema, tableName, fullName: tableNameOf(source), maxRows: maxRows || TABLE_ROWS }
  }
  if (source.kind !== 'saved_query') return undefined
  const { kind, savedQueryId, nameSnapshot, sqlSnapshot } = source
  return { kind, savedQueryId, nameSnapshot, sqlSnapshot }
}

/**
 * Builds the figure from the metric's definition; `rows` are needed only to resolve the period.
 */
const traceDefinedMetric = (
  insight: InsightRecord,
  metric: ScorecardMetric,
  { rows, selected = [] }: DrillData,
): Figure | undefined => {
  const { actualSource: actual } = metric
  // A cell has no rows behind it.
  if (actual.kind === 'worksheet_cell') return undefined
  // The insight's filters are meant for its main dataset, so a metric with another source gets the
  // dashboard's selections instead.
  const inherited = actual.kind === 'primary_dataset' ? insight.filters : selected
  const period = findPeriod(metric)
  // Narrows the rows as the draft's filters will, then leaves out plans, before the date window is
  // resolved. With wider rows, the window could rest on days that the figure doesn't cover.
  const own = leaveOutPlans(applyScorecardPredicates(filterRows(rows, inherited), actual.filters), metric)
  // The metric's own date field wins for `dateField`, but the period filter uses the period's
  // field, on which its window was resolved. Without a period, `within` gets undefined and adds no
  // filter.
  return {
    source: toInsightSource(actual) ?? insight.source,
    measure: { field: actual.valueField, aggregation: actual.aggregation ?? 'SUM' },
    filters: [...inherited, ...toRowFilters(actual.filters)],
    dateField: actual.dateField ?? period?.dateField,
    period: within(
      period?.dateField,
      period && resolveDateWindowBounds(own, period.dateField, period.preset, period.anchorMode),
    ),
  }
}

/** An unsaved tree or calendar that explains a metric's figure. Undefined without rows behind it. */
export const buildDrillView = (
  insight: InsightRecord,
  metric: Metric,
  data: DrillData,
): InsightRecord | undefined => {
  const { rows, fields } = data
  const defined = findDefinition(insight, metric)
  // The two kinds exclude each other: the bindings are tried only if no definition has the
  // metric's id.
  const figure = defined
    ? traceDefinedMetric(insight, defined, data)
    : traceNamedMetric(insight, metric, rows)
  if (!figure || !hasOwnRows(figure.source)) return undefined
  const { id, name, format, drillTarget: target } = metric
  const { source, filters, period, nameField } = figure
  // The alias makes the view show the metric's name in place of the column's.
  const y = [{ ...figure.measure, alias: name, format }]
  const common = { connectionId: insight.connectionId, source }

  // The calendar is given `filters` without `period`, so it isn't confined to the days of the
  // headline figure.
  if (target?.kind === 'calendar') {
    const starter = buildStarterCalendarConfig(fields)
    // Goes from the most specific choice to the most general, and an empty name falls through as
    // well. With no date field at all, the encoding has no `x`.
    const field = target.dateField || figure.dateField || starter.dateField?.field
    return newDraft({
      ...common,
      id: `drill-cal-${id}-${Date.now()}`,
      name: `${name} — Calendar`,
      visualType: 'calendar',
      encoding: { ...(field && { x: { field }, xLevels: [{ field }] }), y },
      filters,
      calendarConfig: starter.calendarConfig,
    })
  }

  // Targets other than a calendar, and a missing target, lead to the tree.
  const first = target?.kind === 'decomp' ? target.explainByField : undefined
  // `first` is taken out here because it is put back in front below; otherwise it could be listed
  // twice.
  const others = fields.filter((field) => field.name !== nameField && field.name !== first)
  const offered = buildStarterDecompConfig(others).decompConfig.explainByFields
  // The starter runs twice: once to learn which fields it offers, then again with the wanted
  // order. With `first` as region and product on offer, the list passed in is region, product.
  const { decompConfig } = buildStarterDecompConfig(others, undefined, {
    explainByFields: first ? [{ field: first }, ...offered] : offered,
  })
  // Read back from the finished config, so that the encoding's levels and the config's fields
  // agree.
  const { explainByFields: xLevels } = decompConfig
  return newDraft({
    ...common,
    id: `drill-decomp-${id}-${Date.now()}`,
    name: `Explain: ${name}`,
    visualType: 'decomp',
    encoding: { ...(xLevels[0] && { x: xLevels[0], xLevels }), y },
    filters: [...filters, ...period],
    decompConfig,
  })
}
