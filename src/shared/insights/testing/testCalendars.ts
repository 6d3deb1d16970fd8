/*
 * Builds calendar heatmap data from a plain map of days to amounts. Both helpers rely on the
 * column names Day and Amount.
 */
import type { RowValues } from '@/shared/data/cellValue'
import type { CalendarConfig } from '@/shared/insights/calendarConfig'
import { normalizeCalendarConfig } from '@/shared/insights/configs/normalizeCalendarConfig'
import { buildCalendarHeatmapData } from '@/shared/insights/engine/calendar/buildCalendarHeatmapData'
import type { ShelfItem } from '@/shared/insights/shelfItem'

export const rowsOn = (amounts: Record<string, number | null>): RowValues[] =>
  Object.entries(amounts).map(([Day, Amount]) => ({ Day, Amount }))

/**
 * The measure is spread last, so a test can add an aggregation or even replace the Amount field.
 */
export const calendarOf = (
  rows: RowValues[],
  config: Partial<CalendarConfig> = {},
  measure: Partial<ShelfItem> = {},
) =>
  buildCalendarHeatmapData({
    rows,
    encoding: { x: { field: 'Day' }, y: [{ field: 'Amount', ...measure }] },
    config: normalizeCalendarConfig(config),
  })
