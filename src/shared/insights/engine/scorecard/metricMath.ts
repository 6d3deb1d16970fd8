/*
 * Judges how a metric stands against its target or band, how it has moved since its prior value,
 * and where it lies on its gauge. `evaluateMetricMath` first reduces the figures to finite numbers
 * or null, and the three parts are then worked out from these separately. A band goes before a
 * target, and a ratio is turned into a status by the thresholds. An error or cut rows replace the
 * verdict, while the gauge is still computed.
 */
import { clamp } from '@/shared/clamp'
import { normalizeThresholds } from '@/shared/insights/scorecard/normalizeThresholds'
import type { ScorecardStatus } from '@/shared/insights/scorecard/scorecardStatus'
import {
  SCORECARD_THRESHOLD_PRESETS,
  type ScorecardThresholdPreset,
  type ScorecardThresholds,
} from '@/shared/insights/scorecard/scorecardThresholds'
import {
  type Band,
  type BulletGeometry,
  bandOf,
  computeBulletGeometry,
  type MetricFigures,
} from './bulletGeometry'

interface Verdict {
  /** Of a band, the distance to its nearest bound. */
  deltaVsTarget: number | null
  /**
   * Also null when the target, or the bound that was missed, is 0.
   */
  deltaVsTargetPct: number | null
  /** May pass 100. */
  attainmentPct: number | null
  /**
   * From 0 to 100; null where nothing could be judged.
   */
  score0to100: number | null
  status: ScorecardStatus
}

interface Momentum {
  deltaVsPrior: number | null
  deltaVsPriorPct: number | null
  /**
   * Null when one of the two values is missing, or when a `target_band` metric has no band.
   */
  priorTrendFavorable: boolean | null
}

export interface ScorecardMetricEvaluation extends Verdict, Momentum {
  bullet: BulletGeometry
}

export interface MetricMathInput extends MetricFigures {
  prior: number | null
  /** Absent: the actual value. */
  comparedWithPrior?: number | null
  thresholds: ScorecardThresholds
  /**
   * Takes the place of the verdict, but leaves the comparison with the prior as it is.
   */
  error?: string
  /** Rows are missing: the figures can't be judged. */
  cutAtRows?: number
}

/** A value exactly at a limit gets the better status, even if the division has rounded it down a little. */
const ROUNDING = 1e-12

/**
 * The metric's override is normalized on top of a base: the named preset, or for `custom` or none
 * at all the scorecard's own thresholds.
 */
export const resolveScorecardThresholds = (
  preset: ScorecardThresholdPreset | undefined,
  customThresholds?: Partial<ScorecardThresholds>,
  metricOverride?: Partial<ScorecardThresholds>,
): ScorecardThresholds =>
  normalizeThresholds(
    metricOverride,
    preset && preset !== 'custom'
      ? SCORECARD_THRESHOLD_PRESETS[preset]
      : normalizeThresholds(customThresholds),
  )

export const classifyRatio = (
  ratio: number,
  thresholds: ScorecardThresholds,
): Exclude<ScorecardStatus, 'error'> => {
  if (!Number.isFinite(ratio)) return 'no_target'
  // The limits are tried from the best status down and the first one reached decides, so they must
  // not rise from exceeded to at risk.
  const reaches = (least: number) => ratio + ROUNDING >= least
  if (reaches(thresholds.exceededRatio)) return 'exceeded'
  if (reaches(thresholds.onTrackRatio)) return 'on_track'
  return reaches(thresholds.atRiskRatio) ? 'at_risk' : 'off_track'
}

export const finiteOrNull = (value: unknown): number | null =>
  typeof value === 'number' && Number.isFinite(value) ? value : null

/**
 * The absolute base keeps the sign of the change: from -50 to -40 is +20 %, not -20 %.
 */
const percentOf = (delta: number, base: number): number | null =>
  base === 0 ? null : (delta / Math.abs(base)) * 100

const unscored = (status: 'no_target' | 'error'): Verdict => ({
  deltaVsTarget: null,
  deltaVsTargetPct: null,
  attainmentPct: null,
  score0to100: null,
  status,
})

const judgeByTarget = (
  actual: number,
  target: number,
  isLowerBetter: boolean,
  thresholds: ScorecardThresholds,
): Verdict => {
  const deltas = { deltaVsTarget: actual - target, deltaVsTargetPct: percentOf(actual - target, target) }
  // Positive on the better side of the target, whatever the polarity.
  const lead = isLowerBetter ? target - actual : actual - target
  // There is no ratio to zero, so the side alone decides. Where lower is better, zero or less is
  // on track but never exceeded.
  if (target === 0) {
    const score = lead >= 0 ? 100 : 0
    const status = lead < 0 ? 'off_track' : lead > 0 && !isLowerBetter ? 'exceeded' : 'on_track'
    return { ...deltas, attainmentPct: score, score0to100: score, status }
  }
  // A plain quotient would turn negative targets around: -40 against -50 gives 0.8, though it is
  // better. Measured by its lead it is 1 + 10 / 50 = 1.2. The same form makes a lower actual raise
  // the ratio.
  const ratio = target > 0 && !isLowerBetter ? actual / target : 1 + lead / Math.abs(target)
  return {
    ...deltas,
    attainmentPct: isLowerBetter ? Math.max(0, ratio * 100) : ratio * 100,
    score0to100: clamp(ratio * 100, 0, 100),
    status: classifyRatio(ratio, thresholds),
  }
}

const judgeByBand = (actual: number, { lo, hi, mid }: Band, thresholds: ScorecardThresholds): Verdict => {
  const nearest = clamp(actual, lo, hi)
  const delta = actual - nearest
  if (delta === 0) {
    return { deltaVsTarget: 0, deltaVsTargetPct: 0, attainmentPct: 100, score0to100: 100, status: 'on_track' }
  }
  // The miss in widths of the band. One without width is measured by a fifth of its middle, or by
  // 1 around zero: 9 against 10 to 10 misses by 1 / 2 = 0.5.
  const spans = Math.abs(delta) / (hi - lo || Math.abs(mid) * 0.2 || 1)
  // Two widths away scores 0. The cap of 99 keeps a near miss apart from a value inside, as for
  // 70.01 above a bound of 70.
  const score = clamp((1 - spans / 2) * 100, 0, 99)
  return {
    deltaVsTarget: delta,
    deltaVsTargetPct: percentOf(delta, nearest),
    attainmentPct: score,
    score0to100: score,
    status: spans - ROUNDING <= thresholds.bandWarnMarginRatio ? 'at_risk' : 'off_track',
  }
}

const judge = (figures: MetricFigures, thresholds: ScorecardThresholds): Verdict => {
  const { actual, target, polarity } = figures
  const band = bandOf(figures)
  if (actual !== null && band) return judgeByBand(actual, band, thresholds)
  // A `target_band` metric that lacks a bound isn't judged by its target instead.
  if (actual === null || target === null || polarity === 'target_band') return unscored('no_target')
  return judgeByTarget(actual, target, polarity === 'lower_better', thresholds)
}

const compareWithPrior = (figures: MetricFigures, current: number | null, prior: number | null): Momentum => {
  if (current === null || prior === null) {
    return { deltaVsPrior: null, deltaVsPriorPct: null, priorTrendFavorable: null }
  }
  const delta = current - prior
  const band = bandOf(figures)
  // No change counts as favorable. For a band, what matters is whether the value has moved no
  // farther from the middle.
  const isFavorable = {
    higher_better: delta >= 0,
    lower_better: delta <= 0,
    target_band: band ? Math.abs(current - band.mid) <= Math.abs(prior - band.mid) : null,
  }
  return {
    deltaVsPrior: delta,
    deltaVsPriorPct: percentOf(delta, prior),
    priorTrendFavorable: isFavorable[figures.polarity],
  }
}

/** How one metric stands. Anything but a finite number counts as missing. */
export const evaluateMetricMath = (input: MetricMathInput): ScorecardMetricEvaluation => {
  // Only an absent value falls back on the actual. A null stays null, and there is no comparison.
  const { comparedWithPrior = input.actual } = input
  const figures = {
    actual: finiteOrNull(input.actual),
    target: finiteOrNull(input.target),
    bandMin: finiteOrNull(input.bandMin),
    bandMax: finiteOrNull(input.bandMax),
    polarity: input.polarity,
  }
  // Cut rows also drop the comparison, since the current value is incomplete. With an error as
  // well, the status is `error`.
  const isCut = input.cutAtRows !== undefined
  const verdict = isCut ? unscored('no_target') : judge(figures, input.thresholds)
  return {
    ...(input.error ? unscored('error') : verdict),
    ...compareWithPrior(figures, isCut ? null : finiteOrNull(comparedWithPrior), finiteOrNull(input.prior)),
    bullet: computeBulletGeometry(figures),
  }
}
