/*
 * Turns a compact description of perspectives and metrics into a scorecard insight. Where a figure
 * comes from decides its history, and the shape of its target decides which direction counts as
 * good. `makeScorecardInsight` flattens the nested metrics into one list, in which each keeps the
 * id of its perspective, and has the whole configuration normalized last.
 */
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
import type { ValueFormat } from '@/shared/insights/valueFormat'
import { formatSheetPrefix } from '@/shared/worksheets/references'
import { describeInsight, type FactoryInsight, type InsightHead, sourceOf } from './insights'
import { asPercent } from './measures'
import type { ModelWorkbook } from './modelWorkbook'

/** A column of the scorecard's own source. */
export const fromRows = (
  valueField: string,
  aggregation: Aggregation,
  dateField?: string,
): ScorecardPrimarySource => ({ kind: 'primary_dataset', valueField, aggregation, dateField })

/** A column of another table or query. */
export const fromOther = (
  source: InsightHead['source'],
  ...column: Parameters<typeof fromRows>
): ScorecardTableSource | ScorecardSavedQuerySource => ({ ...fromRows(...column), ...sourceOf(source) })

/**
 * Both a figure read from a cell and a drill-down to the workbook need these fields, so they point
 * to the same model sheet.
 */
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

/** For figures that don't tell their unit by their format. */
export const measuredIn = (unitSuffix: string, format: ValueFormat) => ({ format, unitSuffix })

/** For figures that are percent points already. */
export const IN_PERCENT = measuredIn('%', asPercent())

/**
 * What is not taken apart in `makeMetric` goes into the metric unchanged, so the picked fields
 * must keep the names they have in `ScorecardMetric`.
 */
interface MetricOptions
  extends Pick<ScorecardMetric, 'name' | 'owner' | 'note' | 'format' | 'unitSuffix' | 'priorBinding'> {
  /** Absent: 1. */
  weight?: number
  /**
   * Its date field and aggregation also decide whether there is a trend and a comparison.
   */
  actual: ScorecardMetricSource
  /** Higher is better, unless there is a limit or a band. */
  target:
    | number
    | ScorecardCellSource
    | { atMost: number }
    | { value: number; bandMin: number; bandMax: number }
  /** Absent: by month. */
  trendBy?: 'quarter'
  /**
   * Must be made before the scorecard, because its id and name are copied from it.
   */
  drillTo: FactoryInsight | ModelWorkbook
}

/**
 * Only a workbook has a `model`, so that key tells the two apart.
 */
const drillTargetOf = (item: MetricOptions['drillTo']): ScorecardDrillTarget =>
  'model' in item
    ? { kind: 'worksheet', ...locateModel(item) }
    : { kind: 'insight', insightId: item.id, insightNameSnapshot: item.name }

/** A dated metric gets a trend. Only averages are compared with last year, since a total covers all years. */
const historyOf = (
  actual: ScorecardMetricSource,
  granularity: 'month' | 'quarter',
): Pick<ScorecardMetric, 'priorBinding' | 'trendBinding'> => {
  // A cell holds a single figure without dates, so there is nothing to draw a trend from. Testing
  // the kind first also lets the compiler accept `dateField` after it.
  if (actual.kind === 'worksheet_cell' || !actual.dateField) return {}
  const { dateField, aggregation } = actual
  return {
    trendBinding: { kind: 'date_field', dateField, granularity, maxPoints: 12 },
    ...(aggregation === 'AVG' && {
      priorBinding: { kind: 'previous_period', dateField, preset: 'ytd', anchorMode: 'latest_data' },
    }),
  }
}

/**
 * The target's shape chooses the polarity: 4.8 means higher is better, `{ atMost: 42 }` lower is
 * better with the value 42, and `{ value: 72, bandMin: 65, bandMax: 78 }` a band whose three
 * numbers are all kept.
 */
const aimFor = (target: MetricOptions['target']): Pick<ScorecardMetric, 'polarity' | 'targetBinding'> => {
  // Numbers must go first, since `in` throws on anything that is not an object.
  if (typeof target === 'number')
    return { polarity: 'higher_better', targetBinding: { kind: 'static', value: target } }
  // A cell as target is a binding already and is passed on as it is; its figure may change with
  // the workbook.
  if ('kind' in target) return { polarity: 'higher_better', targetBinding: target }
  if ('atMost' in target)
    return { polarity: 'lower_better', targetBinding: { kind: 'static', value: target.atMost } }
  // What is left can only be a band.
  return { polarity: 'target_band', targetBinding: { kind: 'static', ...target } }
}

/**
 * `rest` is spread last, so a `priorBinding` given by hand replaces the one that `historyOf`
 * derives, even for a sum.
 */
const makeMetric = (
  id: string,
  perspectiveId: string,
  { actual, target, trendBy, drillTo, ...rest }: MetricOptions,
) => ({
  id,
  perspectiveId,
  actualSource: actual,
  ...aimFor(target),
  ...historyOf(actual, trendBy ?? 'month'),
  drillTarget: drillTargetOf(drillTo),
  ...rest,
})

/** Absent: a weight of 1, and the colour of its place. */
interface PerspectiveOptions extends Partial<Pick<ScorecardPerspective, 'weight' | 'accentSlot'>> {
  name: string
  description: string
  /**
   * The keys become the metrics' ids without the perspective's id in front, so they must differ
   * across the whole scorecard, not just within one perspective.
   */
  metrics: Record<string, MetricOptions>
}

interface ScorecardOptions extends InsightHead {
  periodLabel: string
  /** By their ids, as are the metrics in them. */
  perspectives: Record<string, PerspectiveOptions>
}

/**
 * `encoding` has no measures because the figures come from `scorecardConfig`. The defaults are
 * spread first, so that the fields given here win over them.
 */
export const makeScorecardInsight = (
  id: string,
  { periodLabel, perspectives, ...head }: ScorecardOptions,
): FactoryInsight => ({
  ...describeInsight(id, head),
  visualType: 'scorecard',
  encoding: { y: [] },
  scorecardConfig: normalizeScorecardConfig({
    ...DEFAULT_SCORECARD_CONFIG,
    mode: 'multi_metric',
    periodLabel,
    perspectives: Object.entries(perspectives).map(([id, { metrics, ...perspective }]) => ({
      id,
      ...perspective,
    })),
    metrics: Object.entries(perspectives).flatMap(([perspectiveId, { metrics }]) =>
      Object.entries(metrics).map(([id, metric]) => makeMetric(id, perspectiveId, metric)),
    ),
  }),
})
