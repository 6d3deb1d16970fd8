import type { Aggregation } from '@/shared/insights/aggregation'
import {
  DEFAULT_SCORECARD_CONFIG,
  normalizeScorecardConfig,
} from '@/shared/insights/scorecard/normalizeScorecardConfig'
import type { ScorecardPerspective } from '@/shared/insights/scorecard/scorecardConfig'
import type { ScorecardDrillTarget } from '@/shared/insights/scorecard/scorecardDrillTarget'
import type { ScorecardMetric } from '@/shared/insights/scorecard/scorecardMetric'
import type {
  ScorecardCellSource,
  ScorecardMetricSource,
  ScorecardPrimarySource,
  ScorecardSavedQuerySource,
  ScorecardTableSource,
} from '@/shared/insights/scorecard/scorecardMetricSource'
import { formatSheetPrefix } from '@/shared/worksheets/references'
import { asPercent, type FactoryInsight, type InsightHead, savedQuerySource, tableSource } from './insights'
import type { ModelWorkbook } from './modelWorkbook'
import type { FactoryQuery } from './queries'

/** A column of the scorecard's own source. */
export const fromRows = (
  valueField: string,
  aggregation: Aggregation,
  dateField?: string,
): ScorecardPrimarySource => ({ kind: 'primary_dataset', valueField, aggregation, dateField })

export const fromQuery = (
  query: FactoryQuery,
  valueField: string,
  aggregation: Aggregation,
  dateField?: string,
): ScorecardSavedQuerySource => ({
  ...fromRows(valueField, aggregation, dateField),
  ...savedQuerySource(query),
})

export const fromTable = (
  tableName: string,
  valueField: string,
  aggregation: Aggregation,
  dateField?: string,
): ScorecardTableSource => ({ ...fromRows(valueField, aggregation, dateField), ...tableSource(tableName) })

const locateModel = ({ id, name, model }: ModelWorkbook) => ({
  worksheetId: id,
  worksheetNameSnapshot: name,
  sheetId: model.id,
})

/** A cell of the model sheet, such as "F5". */
export const fromCell = (workbook: ModelWorkbook, cell: string): ScorecardCellSource => ({
  kind: 'worksheet_cell',
  ...locateModel(workbook),
  sheetName: workbook.model.name,
  cellA1: formatSheetPrefix(workbook.model.name) + cell,
})

/** For a metric whose figures are percent points already. */
export const IN_PERCENT = { format: asPercent(), unitSuffix: '%' }

interface MetricOptions
  extends Pick<
    ScorecardMetric,
    | 'id'
    | 'name'
    | 'description'
    | 'owner'
    | 'note'
    | 'weight'
    | 'format'
    | 'unitSuffix'
    | 'thresholds'
    | 'priorBinding'
  > {
  /** Absent: the target's band decides, if it has one. Otherwise higher is better. */
  polarity?: ScorecardMetric['polarity']
  actual: ScorecardMetricSource
  target: number | { value: number; bandMin: number; bandMax: number } | ScorecardCellSource
  /** Absent: by month. */
  trendBy?: 'quarter'
  drillTo: FactoryInsight | ModelWorkbook
}

const drillTargetOf = (item: MetricOptions['drillTo']): ScorecardDrillTarget =>
  'model' in item
    ? { kind: 'worksheet', ...locateModel(item) }
    : { kind: 'insight', insightId: item.id, insightNameSnapshot: item.name }

/** A dated metric gets a trend. Only averages are compared with last year, since a total covers all years. */
const historyOf = (
  actual: ScorecardMetricSource,
  granularity: 'month' | 'quarter',
): Pick<ScorecardMetric, 'priorBinding' | 'trendBinding'> => {
  if (actual.kind === 'worksheet_cell' || !actual.dateField) return {}
  const { dateField, aggregation } = actual
  return {
    trendBinding: { kind: 'date_field', dateField, granularity, maxPoints: 12 },
    ...(aggregation === 'AVG' && {
      priorBinding: { kind: 'previous_period', dateField, preset: 'ytd', anchorMode: 'latest_data' },
    }),
  }
}

const bindTarget = (target: MetricOptions['target']): ScorecardMetric['targetBinding'] => {
  if (typeof target === 'number') return { kind: 'static', value: target }
  return 'kind' in target ? target : { kind: 'static', ...target }
}

const makeMetric = (
  { actual, target, trendBy, drillTo, ...rest }: MetricOptions,
  perspectiveId: string,
): ScorecardMetric => ({
  perspectiveId,
  enabled: true,
  polarity: typeof target === 'object' && 'bandMin' in target ? 'target_band' : 'higher_better',
  actualSource: actual,
  targetBinding: bindTarget(target),
  ...historyOf(actual, trendBy ?? 'month'),
  drillTarget: drillTargetOf(drillTo),
  ...rest,
})

interface ScorecardOptions extends InsightHead {
  periodLabel: string
  perspectives: (ScorecardPerspective & { metrics: MetricOptions[] })[]
}

export const makeScorecardInsight = ({
  periodLabel,
  perspectives,
  ...head
}: ScorecardOptions): FactoryInsight => ({
  filters: [],
  ...head,
  visualType: 'scorecard',
  encoding: { y: [] },
  scorecardConfig: normalizeScorecardConfig({
    ...DEFAULT_SCORECARD_CONFIG,
    mode: 'multi_metric',
    layoutMode: 'matrix',
    periodLabel,
    perspectives: perspectives.map(({ metrics, ...perspective }) => perspective),
    metrics: perspectives.flatMap(({ id, metrics }) => metrics.map((metric) => makeMetric(metric, id))),
  }),
})
