/*
 * Turns a metric's figures into positions on a gauge. `computeBulletGeometry` picks one of three
 * scales: around the band if the figures have one, from zero up to a quarter beyond a positive
 * target, or around zero for the rest. Each of these settles the two ends of its scale and leaves
 * the projection to `onScale`; only the scale towards a target can overflow.
 */
import { clamp } from '@/shared/clamp'
import type { ScorecardPolarity } from '@/shared/insights/scorecard/scorecardMetric'

/** Positions on a gauge, in percent of its length. */
export interface BulletGeometry {
  actualPct: number
  /** Of a band, its middle. */
  targetPct: number | null
  bandStartPct?: number
  bandEndPct?: number
  /** Only where the scale crosses zero. */
  zeroPct?: number
  overflowPct: number
  /** The actual runs past the end of the scale. */
  isOverflow: boolean
  scaleMin: number
  scaleMax: number
}

/** What a metric is judged by. */
export interface MetricFigures {
  actual: number | null
  target: number | null
  bandMin?: number | null
  bandMax?: number | null
  polarity: ScorecardPolarity
}

export interface Band {
  lo: number
  hi: number
  mid: number
}

/** Only a `target_band` metric with both bounds has a band. */
export const bandOf = ({ polarity, bandMin = null, bandMax = null }: MetricFigures): Band | undefined =>
  polarity === 'target_band' && bandMin !== null && bandMax !== null
    ? { lo: Math.min(bandMin, bandMax), hi: Math.max(bandMin, bandMax), mid: (bandMin + bandMax) / 2 }
    : undefined

const onScale = (
  scaleMin: number,
  scaleMax: number,
  actual: number | null,
  target: number | null,
  band?: Band,
): BulletGeometry => {
  // The least length of 1e-9 keeps a scale without length from dividing by zero, and a NaN becomes
  // 0. What lies off the scale is drawn at its nearer end.
  const project = (value: number) =>
    clamp(((value - scaleMin) / Math.max(scaleMax - scaleMin, 1e-9)) * 100 || 0, 0, 100)
  return {
    actualPct: actual === null ? 0 : project(actual),
    targetPct: target === null ? null : project(target),
    ...(band && { bandStartPct: project(band.lo), bandEndPct: project(band.hi) }),
    ...(scaleMin < 0 && scaleMax > 0 && { zeroPct: project(0) }),
    overflowPct: 0,
    isOverflow: false,
    scaleMin,
    scaleMax,
  }
}

const aroundBand = (actual: number | null, band: Band): BulletGeometry => {
  const { lo, hi, mid } = band
  // A band without width still needs a span: with both bounds at 10 it is max(0, 2, 1) = 2.
  const span = Math.max(hi - lo, Math.abs(mid) * 0.2, 1)
  const floor = lo >= 0 && (actual ?? 0) >= 0 ? 0 : lo - span
  // For 62 in a band from 55 to 70 the span is 15, so the scale runs from 0 to 70 + 11.25 = 81.25.
  const scaleMin = Math.min(floor, lo - 0.75 * span, actual ?? lo)
  const scaleMax = Math.max(hi + 0.75 * span, actual === null ? hi : 1.05 * actual, scaleMin + 1)
  return onScale(scaleMin, scaleMax, actual, mid, band)
}

/** The target always stands at 80 %, so that the gauges of a scorecard line up. */
const towardsTarget = (actual: number | null, target: number): BulletGeometry => {
  const scaleMax = 1.25 * target
  const geometry = { ...onScale(0, scaleMax, actual, target), targetPct: 80 }
  // For 150 against 100 the scale ends at 125, and the overflow is 25 / 100, or 25 %. It is at
  // least 1, so that the slightest excess shows.
  if (actual === null || actual <= scaleMax) return geometry
  return { ...geometry, isOverflow: true, overflowPct: clamp(((actual - scaleMax) / target) * 100, 1, 100) }
}

const aroundZero = (actual: number | null, target: number | null): BulletGeometry => {
  const lo = Math.min(0, actual ?? 0, target ?? 0)
  const hi = Math.max(0, actual ?? 0, target ?? 0)
  // With -20 and 100 the pad is 15 % of 120, or 18, and the scale runs from -38 to 118. A side
  // that holds no figure gets no pad.
  const pad = Math.max((hi - lo) * 0.15, 1)
  const scaleMax = hi > 0 ? hi + pad : lo < 0 ? 0 : 1
  return onScale(lo < 0 ? lo - pad : 0, scaleMax, actual, target)
}

export const computeBulletGeometry = (figures: MetricFigures): BulletGeometry => {
  const { actual, target } = figures
  const band = bandOf(figures)
  if (band) return aroundBand(actual, band)
  // A missing actual counts as 0 here, so a gauge without a value is still scaled by its target.
  return target !== null && target > 0 && (actual ?? 0) >= 0
    ? towardsTarget(actual, target)
    : aroundZero(actual, target)
}
