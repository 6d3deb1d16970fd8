/*
 * Computes what a metric under edit would show, using the scorecard's own engine on data that is
 * already loaded. `withWorkbooks` first adds the worksheets to the sources, then `previewMetric`
 * runs a scorecard made of this one metric. `tryActual` takes such a result and judges it again
 * with another actual, without going back to the rows.
 */
import type { RowValues } from '@/shared/data/cellValue'
import { buildScorecardResult } from '@/shared/insights/engine/scorecard/buildScorecardResult'
import { evaluateMetricMath, resolveScorecardThresholds } from '@/shared/insights/engine/scorecard/metricMath'
import type { ScorecardMetricResult } from '@/shared/insights/engine/scorecard/scorecardResult'
import {
  buildScorecardExecutionPlan,
  makeScorecardSourceJobKey,
  type ScorecardSources,
} from '@/shared/insights/engine/scorecard/sourcePlan'
import type { ScorecardConfig } from '@/shared/insights/scorecard/scorecardConfig'
import type { ScorecardMetric } from '@/shared/insights/scorecard/scorecardMetric'
import type { Workbooks } from './metricForm'

/** The data that the scorecard behind the drawer has loaded. The drawer itself runs no query. */
export interface LiveData {
  /** The insight's rows, after its filters. */
  rows: RowValues[]
  rowsTruncated?: boolean
  /**
   * Keyed by job key. A missing key means that the source has not been loaded.
   */
  sources: ScorecardSources
}

/**
 * Makes one entry per worksheet: the key is built with an empty cell, and any cell of that
 * worksheet is looked up under it. An unreadable workbook becomes a failed entry instead of a
 * missing one, so the preview reports an error and does not wait.
 */
export const withWorkbooks = (sources: ScorecardSources, workbooks: Workbooks): ScorecardSources => {
  const cells = [...workbooks].map(([worksheetId, workbook]) => [
    makeScorecardSourceJobKey({ kind: 'worksheet_cell', worksheetId, cellA1: '' }),
    workbook ? { ok: true, workbook } : { ok: false, error: 'Formula Worksheet not found.' },
  ])
  return { ...sources, ...Object.fromEntries(cells) }
}

/** The metric as the scorecard will show it. Without the rows that it takes, only its target is known. */
export const previewMetric = (
  metric: ScorecardMetric,
  scorecard: ScorecardConfig,
  { rows, rowsTruncated, sources }: LiveData,
): ScorecardMetricResult | undefined => {
  // Forces `enabled`, so that a metric that is switched off has a preview too.
  const showing = (shown: ScorecardMetric): ScorecardConfig => ({
    ...scorecard,
    mode: 'multi_metric',
    metrics: [{ ...shown, enabled: true }],
  })
  // Checks for presence, not success: a failed source counts as loaded and its error reaches the
  // result.
  const isLoaded = buildScorecardExecutionPlan(showing(metric), sources).every(
    ({ jobKey }) => sources[jobKey],
  )
  const config = showing(isLoaded ? metric : withoutRows(metric))
  return buildScorecardResult({
    rows,
    preFilteredRows: rows,
    rowsTruncated,
    config,
    resolvedSources: sources,
  }).flatMetrics[0]
}

/**
 * Keeps a fixed target, which needs no data. Other targets and the prior are dropped because they
 * would need sources.
 */
const withoutRows = (metric: ScorecardMetric): ScorecardMetric => ({
  ...metric,
  actualSource: { kind: 'primary_dataset', valueField: '' },
  targetBinding: metric.targetBinding.kind === 'static' ? metric.targetBinding : { kind: 'none' },
  priorBinding: undefined,
})

/** The metric with another actual. */
export const tryActual = (
  metric: ScorecardMetricResult,
  actual: number,
  { thresholdPreset, customThresholds }: ScorecardConfig,
): ScorecardMetricResult => {
  const thresholds = resolveScorecardThresholds(thresholdPreset, customThresholds, metric.thresholds)
  // The old comparison and error belong to the old actual, so they are cleared before the new math
  // is laid over them. With a target of 250, an actual of 200 is at risk; trying 250 gives on
  // track.
  const figures = { ...metric, actual, comparedWithPrior: undefined, error: undefined }
  return { ...figures, ...evaluateMetricMath({ ...figures, thresholds }) }
}
