import type { RowValues } from '@/shared/data/cellValue'
import type { CrossFilter } from '@/shared/insights/crossFilter'
import { followCrossFilters } from '@/shared/insights/engine/rows/followCrossFilters'
import type { InsightFilter } from '@/shared/insights/insightFilter'
import type {
  ScorecardPriorBinding,
  ScorecardTargetBinding,
} from '@/shared/insights/scorecard/scorecardBindings'
import type { ScorecardConfig } from '@/shared/insights/scorecard/scorecardConfig'
import type { ScorecardMetric } from '@/shared/insights/scorecard/scorecardMetric'
import type {
  ScorecardMetricSource,
  ScorecardSavedQuerySource,
  ScorecardSourceFilter,
  ScorecardTableSource,
} from '@/shared/insights/scorecard/scorecardMetricSource'
import type { InsightDataset } from '@/shared/insights/source/insightDataset'
import type { Failure } from '@/shared/outcome'
import { DEFAULT_ROW_LIMIT } from '@/shared/sql/rowLimits/rowLimit'
import type { WorkbookDocument } from '@/shared/worksheets/workbookDocument'
import { listPeriodColumns } from './rowDays'
import { isTextType, planTableSummary, type TableSummary } from './tableSummary'
import { namesDayOrNumber } from './textFilters'

/** One fetch. Metrics that differ only in column, aggregation or period share it. */
export interface ScorecardJob {
  jobKey: string
  /** The first that asked for it. */
  source: Exclude<ScorecardMetricSource, { kind: 'primary_dataset' }>
  /** Of a table that has more rows than can be read. */
  summary?: TableSummary
}

interface Fetched {
  ok: true
  /** Why the last fetch failed, when this is from an earlier one. */
  refreshError?: string
}

/** A filter that writes days and numbers in the same way as its column. */
export interface FittedFilter extends ScorecardSourceFilter {
  /** The column's, if it's known. */
  dataType?: string
}

export type ScorecardSourceResult =
  | (Fetched & {
      dataset: Pick<InsightDataset, 'columns' | 'rows' | 'truncated'>
      /** Replace the source's own filters. */
      filters?: FittedFilter[]
    })
  | (Fetched & { workbook: WorkbookDocument })
  | Failure

/** The source with the filters that fit its loaded rows. */
export const withLoadedFilters = <Source extends ScorecardMetricSource>(
  source: Source,
  result: ScorecardSourceResult,
): Source => ('filters' in result ? { ...source, filters: result.filters } : source)

/** By job key. */
export type ScorecardSources = Readonly<Record<string, ScorecardSourceResult>>

/** A scorecard's source can't ask for all rows. */
export const getRowBudget = ({ maxRows = 0 }: ScorecardTableSource | ScorecardSavedQuerySource): number =>
  Number.isFinite(maxRows) && maxRows >= 1 ? Math.floor(maxRows) : DEFAULT_ROW_LIMIT

const stableFilterKey = (filters: ScorecardSourceFilter[] = []): string =>
  filters.length === 0
    ? ''
    : JSON.stringify(
        filters.map(({ column, operator, value, values }) => ({
          c: column,
          o: operator,
          v: value,
          vs: values,
        })),
      )

export const tableNameOf = ({ fullName, schema, tableName }: ScorecardTableSource): string =>
  fullName || `${schema}.${tableName}`

export const makeScorecardSourceJobKey = (source: ScorecardMetricSource): string => {
  switch (source.kind) {
    case 'saved_query':
      return `saved_query:${source.savedQueryId}:${getRowBudget(source)}`
    case 'table':
      return `table:${tableNameOf(source)}:${stableFilterKey(source.filters)}:${getRowBudget(source)}`
    case 'worksheet_cell':
      return `worksheet:${source.worksheetId}`
    default:
      return source.kind
  }
}

const sourceOf = (
  binding?: ScorecardTargetBinding | ScorecardPriorBinding,
): ScorecardMetricSource | undefined => {
  if (binding?.kind === 'worksheet_cell') return binding
  return binding?.kind === 'query_field' ? binding.sourceOverride : undefined
}

/** The selections that a database reads as the page does. The page applies the others to the summed-up rows. */
const listSelectedTexts = (
  filters: InsightFilter[],
  columns: InsightDataset['columns'],
): ScorecardSourceFilter[] =>
  filters
    .filter(({ field, dateBucket = 'raw' }) => {
      const isText = columns.some(({ name, dataType }) => name === field && isTextType(dataType))
      return isText && dateBucket === 'raw'
    })
    .map(({ field, values }) => ({ column: field, operator: 'in' as const, values }))
    .filter((filter) => !namesDayOrNumber(filter))

/** Lets the database sum up a metric's table, once that has proved too large to be read. */
export const planSummaryJob = (
  metric: ScorecardMetric,
  sources: ScorecardSources,
  crossFilters: CrossFilter[] = [],
): ScorecardJob | undefined => {
  const { actualSource: source } = metric
  if (source.kind !== 'table') return undefined
  const tableKey = makeScorecardSourceJobKey(source)
  const table = sources[tableKey]
  if (!table?.ok || !('dataset' in table) || !table.dataset.truncated) return undefined
  const { columns, rows } = table.dataset
  const { filters: selected } = followCrossFilters(columns, crossFilters)
  const summary = planTableSummary(metric, columns, listPeriodColumns(rows), selected)
  if (!summary) return undefined
  const texts = listSelectedTexts(selected, columns)
  const loaded = withLoadedFilters(source, table)
  return {
    jobKey: `summary:${tableKey}:${JSON.stringify(summary)}:${stableFilterKey(texts)}`,
    source: { ...loaded, filters: [...(loaded.filters ?? []), ...texts] },
    summary,
  }
}

/** The rows that the database has summed up for a table that is too large; nothing until they are loaded. */
export const findSummaryRows = (
  metric: ScorecardMetric,
  sources: ScorecardSources,
  crossFilters?: CrossFilter[],
): RowValues[] | undefined => {
  const job = planSummaryJob(metric, sources, crossFilters)
  const result = job && sources[job.jobKey]
  return result?.ok && 'dataset' in result && !result.dataset.truncated ? result.dataset.rows : undefined
}

/**
 * What has to be fetched beside the insight's own rows, each once, in the order of the metrics. Which tables are too
 * large shows only when they are loaded.
 */
export const buildScorecardExecutionPlan = (
  config: ScorecardConfig | undefined,
  loaded: ScorecardSources = {},
  crossFilters?: CrossFilter[],
): ScorecardJob[] => {
  const metrics = (config?.mode === 'multi_metric' && config.metrics) || []
  const jobs = new Map<string, ScorecardJob>()
  for (const metric of metrics) {
    const { enabled, actualSource, targetBinding, priorBinding } = metric
    if (!enabled) continue
    for (const source of [actualSource, sourceOf(targetBinding), sourceOf(priorBinding)]) {
      if (source?.kind !== 'table' && source?.kind !== 'saved_query' && source?.kind !== 'worksheet_cell')
        continue
      const jobKey = makeScorecardSourceJobKey(source)
      if (!jobs.has(jobKey)) jobs.set(jobKey, { jobKey, source })
    }
    const summary = planSummaryJob(metric, loaded, crossFilters)
    if (summary) jobs.set(summary.jobKey, summary)
  }
  return [...jobs.values()]
}
