import { readPreferenceText, writePreferenceText } from '@/frontend/shell/preferences'
import { DEFAULT_ROW_LIMIT, ROW_LIMIT_PRESETS } from '@/shared/sql/rowLimits/rowLimit'

const PREFERENCE = 'preferredRowLimit'

const isPreset = (limit: number): boolean => ROW_LIMIT_PRESETS.some((preset) => preset === limit)

/** The row limit that tables and insights open with: the one the user chose last. */
export const getPreferredRowLimit = (): number => {
  const limit = Number.parseInt(readPreferenceText(PREFERENCE) ?? '', 10)
  return isPreset(limit) ? limit : DEFAULT_ROW_LIMIT
}

export const savePreferredRowLimit = (limit: number): void => {
  if (isPreset(limit)) writePreferenceText(PREFERENCE, String(limit))
}
