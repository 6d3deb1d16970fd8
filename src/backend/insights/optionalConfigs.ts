/*
 * Wraps the normalizers of the settings so that a value that is no object gives undefined instead
 * of a set of defaults. The caller can then decide whether to drop the member or keep what was
 * stored.
 */
import { normalizeBackgroundConfig } from '@/shared/appearance/normalizeBackgroundConfig'
import { normalizeCalendarConfig } from '@/shared/insights/configs/normalizeCalendarConfig'
import { normalizeDecompConfig } from '@/shared/insights/configs/normalizeDecompConfig'
import type { DashboardConfig } from '@/shared/insights/dashboardConfig'
import { normalizeScorecardConfig } from '@/shared/insights/scorecard/normalizeScorecardConfig'
import { isRecord } from '@/shared/isRecord'
import { booleanOr, withoutAbsent } from '@/shared/storedValues'

/**
 * Takes the normalizer first and returns the function that is later called with the raw value.
 */
const whenObject =
  <T>(normalize: (raw: object) => T) =>
  (raw: unknown): T | undefined =>
    isRecord(raw) ? normalize(raw) : undefined

export const normalizeOptionalDecompConfig = whenObject(normalizeDecompConfig)
export const normalizeOptionalCalendarConfig = whenObject(normalizeCalendarConfig)
export const normalizeOptionalScorecardConfig = whenObject(normalizeScorecardConfig)
export const normalizeOptionalBackgroundConfig = whenObject(normalizeBackgroundConfig)

/**
 * Built from two named members, so others are lost. An animateOnLoad of "no" is no boolean and
 * becomes true.
 */
export const normalizeOptionalDashboardConfig = (raw: unknown): DashboardConfig | undefined =>
  isRecord(raw)
    ? withoutAbsent({
        animateOnLoad: booleanOr(raw.animateOnLoad, true),
        background: normalizeOptionalBackgroundConfig(raw.background),
      })
    : undefined
