/*
 * Completes and limits a scorecard's threshold ratios. On track is settled first, because it is
 * the ceiling for at risk and the floor for exceeded.
 */
import { clamp } from '@/shared/clamp'
import { isStored } from '@/shared/storedValues'
import { SCORECARD_THRESHOLD_PRESETS, type ScorecardThresholds } from './scorecardThresholds'

/**
 * Number.isFinite converts nothing, so the text "1" is refused along with NaN.
 */
const isNumber = (value: unknown): value is number => Number.isFinite(value)

/** Completes thresholds and brings them into order: at risk, on track, exceeded. */
export const normalizeThresholds = (
  raw: unknown,
  fallback: ScorecardThresholds = SCORECARD_THRESHOLD_PRESETS.standard,
): ScorecardThresholds => {
  // Returns a copy, so that changing the result leaves the shared preset alone.
  if (raw === undefined || raw === null) return { ...fallback }
  const stored = isStored<ScorecardThresholds>(raw) ? raw : {}
  const read = (name: keyof ScorecardThresholds, otherwise = fallback[name]) => {
    const value = stored[name]
    return isNumber(value) ? value : otherwise
  }
  const onTrackRatio = clamp(read('onTrackRatio'), 0.05, 2)
  // A missing exceeded ratio follows on track upwards: 1.5 gives max(1.05, 1.5) = 1.5.
  return {
    exceededRatio: clamp(
      read('exceededRatio', Math.max(fallback.exceededRatio, onTrackRatio)),
      onTrackRatio,
      3,
    ),
    onTrackRatio,
    atRiskRatio: clamp(read('atRiskRatio'), 0.01, onTrackRatio),
    bandWarnMarginRatio: clamp(read('bandWarnMarginRatio'), 0.05, 5),
  }
}
