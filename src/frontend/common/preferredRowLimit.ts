import { readPreferenceText, writePreferenceText } from '@/frontend/shell/preferences'
import { DEFAULT_ROW_LIMIT, ROW_LIMIT_PRESETS } from '@/shared/sql/rowLimits/rowLimit'

const PREFERENCE = 'preferredRowLimit'

/** "All rows" was meant for the table it was chosen on: the next one may have millions. */
const isLasting = (limit: number): boolean =>
  limit > 0 && ROW_LIMIT_PRESETS.some((preset) => preset === limit)

/** The row limit that tables and insights open with: the one the user chose last. */
export const getPreferredRowLimit = (): number => {
  const limit = Number.parseInt(readPreferenceText(PREFERENCE) ?? '', 10)
  return isLasting(limit) ? limit : DEFAULT_ROW_LIMIT
}

export const savePreferredRowLimit = (limit: number): void => {
  if (isLasting(limit)) writePreferenceText(PREFERENCE, String(limit))
}
