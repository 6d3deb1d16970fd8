import type {
  ScorecardPriorBinding,
  ScorecardTargetBinding,
} from '@/shared/insights/scorecard/scorecardBindings'
import type { ScorecardConfig } from '@/shared/insights/scorecard/scorecardConfig'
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

/** One fetch. Metrics that differ only in column, aggregation or period share it. */
export interface ScorecardJob {
  jobKey: string
  /** The first that asked for it. */
  source: Exclude<ScorecardMetricSource, { kind: 'primary_dataset' }>
}

interface Fetched {
  ok: true
  /** Why this is from an earlier fetch than the last. */
  refreshError?: string
}

export type ScorecardSourceResult =
  | (Fetched & { dataset: Pick<InsightDataset, 'columns' | 'rows' | 'truncated'> })
  | (Fetched & { workbook: WorkbookDocument })
  | Failure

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

/** What has to be fetched beside the insight's own rows, each once, in the order of the metrics. */
export const buildScorecardExecutionPlan = (config: ScorecardConfig | undefined): ScorecardJob[] => {
  const metrics = (config?.mode === 'multi_metric' && config.metrics) || []
  const jobs = new Map<string, ScorecardJob>()
  for (const { enabled, actualSource, targetBinding, priorBinding } of metrics) {
    if (!enabled) continue
    for (const source of [actualSource, sourceOf(targetBinding), sourceOf(priorBinding)]) {
      if (source?.kind !== 'table' && source?.kind !== 'saved_query' && source?.kind !== 'worksheet_cell')
        continue
      const jobKey = makeScorecardSourceJobKey(source)
      if (!jobs.has(jobKey)) jobs.set(jobKey, { jobKey, source })
    }
  }
  return [...jobs.values()]
}
