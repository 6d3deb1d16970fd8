/*
 * Turns rows and a scorecard configuration into judged metrics, scored perspectives and one
 * overall health score. The configuration is normalized and the rows are filtered first; readings
 * are then taken as the mode asks, evaluated against thresholds and grouped into perspectives.
 * Perspectives must be scored before the health score, which may be a mean of theirs. One
 * generator does all this work, and the plain function runs it to its end without pausing.
 */
import type { RowValues } from '@/shared/data/cellValue'
import { getOrMake } from '@/shared/getOrMake'
import type { CrossFilter } from '@/shared/insights/crossFilter'
import { filterRows } from '@/shared/insights/engine/rows/filterRows'
import { compareBucketValues } from '@/shared/insights/engine/values/compareBucketValues'
import type { InsightFilter } from '@/shared/insights/insightFilter'
import { MISSING_NUMBER } from '@/shared/insights/numbers/numberFormats'
import { ACCENT_COUNT } from '@/shared/insights/scorecard/normalizeMetrics'
import { normalizeScorecardConfig } from '@/shared/insights/scorecard/normalizeScorecardConfig'
import type {
  ScorecardConfig,
  ScorecardPerspective,
  ScorecardSort,
  ScorecardWeighting,
} from '@/shared/insights/scorecard/scorecardConfig'
import type { ScorecardThresholds } from '@/shared/insights/scorecard/scorecardThresholds'
import { classifyRatio, evaluateMetricMath, resolveScorecardThresholds } from './metricMath'
import { readDefinedMetrics } from './readDefinedMetrics'
import { listGroupValues, readNamedMetrics } from './readNamedMetrics'
import type {
  HealthStatus,
  ScorecardMetricResult,
  ScorecardPerspectiveResult,
  ScorecardResult,
} from './scorecardResult'
import type { ScorecardSources } from './sourcePlan'
import { type ScorecardStatusCounts, STATUSES } from './statusTexts'

interface ScorecardParams {
  /** The insight's own. */
  rows: RowValues[]
  /** A row limit has cut them. */
  rowsTruncated?: boolean
  /** The rows after the filters, for a caller that has them already. */
  preFilteredRows?: RowValues[]
  /** With those that selections add to the insight's own. */
  filters?: InsightFilter[]
  /** The selections themselves: metrics apply them to their own sources. */
  crossFilters?: CrossFilter[]
  config: Partial<ScorecardConfig> | undefined
  resolvedSources?: ScorecardSources
}

type Compare = (a: ScorecardMetricResult, b: ScorecardMetricResult) => number

/**
 * Metrics without an attainment go last in both directions, because `direction` applies only when
 * both values are numbers.
 */
const byAttainment =
  (direction: 1 | -1): Compare =>
  ({ attainmentPct: a }, { attainmentPct: b }) =>
    a === null || b === null ? Number(a === null) - Number(b === null) : direction * (a - b)

/**
 * A tie in `status_severity` goes to the lower score, with a missing score taken as -1 and so
 * placed before 0. `order` calls all metrics equal, which in a stable sort keeps them as they
 * came.
 */
const ORDERS: Record<ScorecardSort, Compare> = {
  order: () => 0,
  status_severity: (a, b) =>
    STATUSES[a.status].rank - STATUSES[b.status].rank || (a.score0to100 ?? -1) - (b.score0to100 ?? -1),
  attainment_asc: byAttainment(1),
  attainment_desc: byAttainment(-1),
  name: (a, b) => compareBucketValues(a.name, b.name),
}

export const sortMetricResults = (
  metrics: ScorecardMetricResult[],
  sortBy: ScorecardSort,
): ScorecardMetricResult[] => metrics.toSorted(ORDERS[sortBy])

const countStatuses = (metrics: ScorecardMetricResult[]): ScorecardStatusCounts => {
  const counts = { exceeded: 0, onTrack: 0, atRisk: 0, offTrack: 0, noTarget: 0, error: 0 }
  for (const { status } of metrics) counts[STATUSES[status].counted]++
  return counts
}

interface Weighted {
  score0to100: number | null
  weight: number
}

/**
 * Letting only positive weights through also keeps the divisor in `meanScore` above zero.
 */
const carriesWeight = ({ score0to100, weight }: Weighted): boolean => score0to100 !== null && weight > 0

/** With one decimal. */
const meanScore = (items: Weighted[]): number | null => {
  const counted = items.filter(carriesWeight)
  if (counted.length === 0) return null
  const weights = counted.reduce((sum, { weight }) => sum + weight, 0)
  // Scores of 80 with weight 3 and 50 with weight 1 give 290 / 4 = 72.5. The `?? 0` merely
  // satisfies the type, as null scores are filtered out by now.
  const total = counted.reduce((sum, { score0to100, weight }) => sum + (score0to100 ?? 0) * weight, 0)
  return Math.round((total / weights) * 10) / 10
}

const scoreHealth = (
  mode: ScorecardWeighting,
  metrics: Weighted[],
  perspectives: Weighted[],
): number | null => {
  // Weights are replaced by 1, so even a metric with a weight of 0 counts in this mode.
  if (mode === 'equal') return meanScore(metrics.map(({ score0to100 }) => ({ score0to100, weight: 1 })))
  // With fewer than two perspectives that can count, the metrics are averaged by their own weights
  // instead. With all weights equal, nine metrics at 100 in one perspective and one at 0 in
  // another give 90 by metric but 50 when balanced.
  const isBalanced = mode === 'balanced_perspectives' && perspectives.filter(carriesWeight).length >= 2
  return meanScore(isBalanced ? perspectives : metrics)
}

const statusOfScore = (score: number | null, thresholds: ScorecardThresholds): HealthStatus => {
  // Thresholds are compared with ratios, so a score of 85 is classified as 0.85.
  const status = score === null ? 'no_target' : classifyRatio(score / 100, thresholds)
  return status === 'exceeded' ? 'on_track' : status
}

/** A whole number, unless rounding would move the score across the limit of a status. */
const writeScore = (score: number | null, thresholds: ScorecardThresholds): string => {
  if (score === null) return MISSING_NUMBER
  const rounded = Math.round(score)
  // If a status began at 90, a score of 89.6 would round into it; the text then stays `89.6` and
  // agrees with the status.
  const isTrue = statusOfScore(rounded, thresholds) === statusOfScore(score, thresholds)
  return isTrue ? String(rounded) : score.toFixed(1)
}

/** The configured perspectives, then those that only metrics name; without the empty ones. */
const gather = (metrics: ScorecardMetricResult[], configured: ScorecardPerspective[] = []) => {
  // Each bucket gets a fresh `metrics` array, so the pushes below leave the configuration
  // untouched. For a configured id, the configured name wins over the one the metric carries.
  const buckets = new Map<string, ScorecardPerspective & Pick<ScorecardPerspectiveResult, 'metrics'>>(
    configured.map((perspective) => [perspective.id, { ...perspective, metrics: [] }]),
  )
  for (const metric of metrics) {
    const { perspectiveId: id, perspectiveName: name } = metric
    // Read before a new bucket is added, so it is that bucket's position, wrapped at
    // `ACCENT_COUNT`. Configured perspectives without metrics count too, since they are dropped
    // only at the end.
    const accentSlot = buckets.size % ACCENT_COUNT
    getOrMake(buckets, id, () => ({ id, name, weight: 1, accentSlot, metrics: [] })).metrics.push(metric)
  }
  return [...buckets.values()].filter((bucket) => bucket.metrics.length > 0)
}

/** Judges every metric, by perspective, and the scorecard as a whole. A failure affects its metric only. */
export const buildScorecardResult = (params: ScorecardParams): ScorecardResult => {
  const steps = buildScorecardInSteps(params)
  // A `for...of` loop would discard the generator's return value, which is the result.
  for (;;) {
    const step = steps.next()
    if (step.done) return step.value
  }
}

/** As `buildScorecardResult`, for a caller that pauses now and then: a hundred metrics take a while. */
export function* buildScorecardInSteps(params: ScorecardParams): Generator<undefined, ScorecardResult> {
  const { rows, rowsTruncated, filters, crossFilters = [], resolvedSources = {} } = params
  const config = normalizeScorecardConfig(params.config)
  const { mode, thresholdPreset, customThresholds } = config
  // Rows that come already filtered are used as they are; `filters` is not applied to them again.
  const primaryRows = params.preFilteredRows ?? filterRows(rows, filters)
  const primaryCutAtRows = rowsTruncated ? rows.length : undefined

  // Pauses can come only from `multi_metric`; other modes read all their metrics in one go. Column
  // names are taken from the first unfiltered row, so they survive filters that leave nothing.
  const readings =
    mode === 'multi_metric'
      ? yield* readDefinedMetrics(config, {
          primaryRows,
          primaryColumns: Object.keys(rows[0] ?? {}).map((name) => ({ name })),
          primaryCutAtRows,
          resolvedSources,
          crossFilters,
        })
      : readNamedMetrics(config, primaryRows, primaryCutAtRows)
  // The evaluation is spread last, so its fields replace those of the same name in the reading.
  const metrics = readings.map((reading) => {
    const own = resolveScorecardThresholds(thresholdPreset, customThresholds, reading.thresholds)
    return { ...reading, ...evaluateMetricMath({ ...reading, thresholds: own }) }
  })

  const thresholds = resolveScorecardThresholds(thresholdPreset, customThresholds)
  const groupField = mode === 'single_query' && config.singleQueryBindings?.groupField
  const groupValues = groupField ? listGroupValues(primaryRows, groupField) : undefined
  const perspectives = gather(metrics, config.perspectives).map((bucket) => {
    const score0to100 = meanScore(bucket.metrics)
    return {
      ...bucket,
      metrics: sortMetricResults(bucket.metrics, config.sortBy),
      score0to100,
      scoreText: writeScore(score0to100, thresholds),
      status: statusOfScore(score0to100, thresholds),
      statusCounts: countStatuses(bucket.metrics),
      groupValues: groupValues?.get(bucket.name.toLowerCase()),
    }
  })
  // Works on perspective scores already rounded to one decimal.
  const healthScore0to100 = scoreHealth(config.weightingMode, metrics, perspectives)
  // `flatMetrics` is sorted within each perspective, not across them. `totalMetrics` includes
  // metrics without a score, and both row counts concern the primary rows only.
  return {
    mode,
    healthScore0to100,
    healthScoreText: writeScore(healthScore0to100, thresholds),
    healthStatus: statusOfScore(healthScore0to100, thresholds),
    totalMetrics: metrics.length,
    scoredMetricCount: metrics.filter(({ score0to100 }) => score0to100 !== null).length,
    statusCounts: countStatuses(metrics),
    perspectives,
    flatMetrics: perspectives.flatMap((perspective) => perspective.metrics),
    periodLabel: config.periodLabel,
    filteredRowCount: primaryRows.length,
    totalRowCount: rows.length,
  }
}
