/*
 * Turns the row limit presets into radio entries for a menu, checking the one that equals the
 * normalized active limit; the preset 0 stands for all rows.
 */
import type { MenuChoice } from '@/frontend/ui/overlay/menuEntry'
import { formatRowLimitLabel, normalizeRowLimit, ROW_LIMIT_PRESETS } from '@/shared/sql/rowLimits/rowLimit'

/** How many rows may come, as a menu offers it. */
export const rowLimitChoices = (
  activeLimit: number | undefined,
  onSelectLimit: (limit: number) => void,
): MenuChoice[] =>
  ROW_LIMIT_PRESETS.map((limit) => ({
    kind: 'radio',
    label: limit === 0 ? 'All rows' : `${formatRowLimitLabel(limit)} rows`,
    checked: limit === normalizeRowLimit(activeLimit),
    onSelect: () => onSelectLimit(limit),
  }))
