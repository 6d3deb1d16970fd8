/*
 * Brings the parts of an insight definition into a form that the rest of the code can rely on.
 * Saving and reading both use these functions, and the settings of a visual are completed in the
 * same way for an insight and for its tiles.
 */
import { normalizeCalendarConfig } from '@/shared/insights/configs/normalizeCalendarConfig'
import { normalizeDecompConfig } from '@/shared/insights/configs/normalizeDecompConfig'
import type { DashboardTile } from '@/shared/insights/dashboardTile'
import type { InsightDefinition } from '@/shared/insights/insightDefinition'
import type { InsightEncoding } from '@/shared/insights/insightEncoding'
import type { InsightFilter } from '@/shared/insights/insightFilter'
import { normalizeScorecardConfig } from '@/shared/insights/scorecard/normalizeScorecardConfig'
import { isStored } from '@/shared/storedValues'

export const normalizeEncoding = (raw: unknown): InsightEncoding => {
  if (!isStored<InsightEncoding>(raw)) return { y: [] }
  // Other members are kept: { y: 'a', hue: 1 } becomes { y: [], hue: 1 }.
  return { ...raw, y: Array.isArray(raw.y) ? raw.y : [] }
}

/**
 * Just the list itself is ensured; its entries are not looked at.
 */
export const normalizeFilters = (raw: unknown): InsightFilter[] => (Array.isArray(raw) ? raw : [])

type VisualConfigs = Pick<InsightDefinition, 'decompConfig' | 'calendarConfig' | 'scorecardConfig'>

/** Completes the settings that are given, even as null. */
export const completeVisualConfigs = (given: VisualConfigs): VisualConfigs => {
  const { decompConfig, calendarConfig, scorecardConfig } = given
  // Spreading false adds nothing, so a setting that is undefined leaves no key behind. Null passes
  // the test and gets the defaults.
  return {
    ...(decompConfig !== undefined && { decompConfig: normalizeDecompConfig(decompConfig) }),
    ...(calendarConfig !== undefined && { calendarConfig: normalizeCalendarConfig(calendarConfig) }),
    ...(scorecardConfig !== undefined && { scorecardConfig: normalizeScorecardConfig(scorecardConfig) }),
  }
}

/** Undefined when there is no list. */
export const normalizeTiles = (raw: unknown): DashboardTile[] | undefined =>
  Array.isArray(raw)
    ? raw.map((tile) => (isStored<DashboardTile>(tile) ? { ...tile, ...completeVisualConfigs(tile) } : tile))
    : undefined
