import { readPreference, writePreference } from '@/frontend/shell/preferences'
import { clamp } from '@/shared/clamp'

/** The height of the SQL editor's results, in percent of editor and results together. */
export const RESULTS_DEFAULT_PCT = 44
export const RESULTS_MIN_PCT = 15
export const RESULTS_MAX_PCT = 85

const PREFERENCE = 'sqlResultsRatio'

export const clampResultsPct = (pct: number): number =>
  clamp(Math.round(pct * 10) / 10, RESULTS_MIN_PCT, RESULTS_MAX_PCT)

export const loadResultsPct = (): number => {
  const stored = readPreference(PREFERENCE)
  return typeof stored === 'number' ? clampResultsPct(stored) : RESULTS_DEFAULT_PCT
}

export const saveResultsPct = (pct: number): void => writePreference(PREFERENCE, clampResultsPct(pct))
