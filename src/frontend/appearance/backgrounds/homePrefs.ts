/*
 * Reads and writes the home view's background preferences and settles how they share the view with
 * a holiday. Whatever storage holds passes through the normalizer, so callers get a complete
 * record. getShownHoliday tells whether a holiday is on view, and withHomeBackground uses that
 * answer to decide whether a new choice also hides it. Nothing here writes by itself except
 * persistHomePrefs.
 */
import { readPreference, writePreference } from '@/frontend/shell/preferences'
import type { BackgroundConfig } from '@/shared/appearance/background'
import { normalizeBackgroundConfig } from '@/shared/appearance/normalizeBackgroundConfig'
import { isRecord } from '@/shared/isRecord'
import { booleanOr, trimmed } from '@/shared/storedValues'
import type { HolidayOccurrence } from './holidayCalendar'

export interface HomeBackgroundPrefs {
  background: BackgroundConfig
  /** A holiday may take the background's place for some days. */
  autoSeasonalHolidays: boolean
  /** The occurrence that the user hid. */
  dismissedHolidayKey: string | null
}

export const normalizeHomeBackgroundPrefs = (value: unknown): HomeBackgroundPrefs => {
  // A stored value that isn't a record counts as an empty one, which leaves holidays switched on
  // and none hidden.
  const raw = isRecord(value) ? value : {}
  return {
    background: normalizeBackgroundConfig(raw.background),
    autoSeasonalHolidays: booleanOr(raw.autoSeasonalHolidays, true),
    dismissedHolidayKey: trimmed(raw.dismissedHolidayKey) || null,
  }
}

export const loadStoredHomePrefs = (): HomeBackgroundPrefs =>
  normalizeHomeBackgroundPrefs(readPreference('homeBackground'))

export const persistHomePrefs = (prefs: HomeBackgroundPrefs): void => writePreference('homeBackground', prefs)

/** Today's holiday, unless the user wants none or hid this one. */
export const getShownHoliday = (
  { autoSeasonalHolidays, dismissedHolidayKey }: HomeBackgroundPrefs,
  holiday: HolidayOccurrence | null,
): HolidayOccurrence | null =>
  autoSeasonalHolidays && holiday?.occurrenceKey !== dismissedHolidayKey ? holiday : null

const imageOf = (config: BackgroundConfig): string =>
  config.kind === 'preset' ? config.presetId : config.kind === 'custom' ? config.customAssetId : ''

/**
 * True only for the same image with at least one setting changed, such as opacity 60 to 80.
 * Picking the identical background again is false, and so counts as a new pick.
 */
const isRestyled = (before: BackgroundConfig, after: BackgroundConfig): boolean =>
  before.kind === after.kind &&
  imageOf(before) === imageOf(after) &&
  (['intensity', 'blur', 'opacity', 'tint'] as const).some((setting) => before[setting] !== after[setting])

/** A newly picked image replaces that of a holiday. A new style is applied to the holiday's image. */
export const withHomeBackground = (
  prefs: HomeBackgroundPrefs,
  background: BackgroundConfig,
  holiday: HolidayOccurrence | null,
): HomeBackgroundPrefs => {
  // Judged by the old preferences. It is null for a holiday already hidden or switched off, and
  // then there is nothing to dismiss.
  const shown = getShownHoliday(prefs, holiday)
  // Picking the holiday's own picture doesn't hide it either, as that is the picture already on
  // view.
  const givesWay =
    shown && !isRestyled(prefs.background, background) && imageOf(background) !== shown.preset.id
  return { ...prefs, background, ...(givesWay && { dismissedHolidayKey: shown.occurrenceKey }) }
}
