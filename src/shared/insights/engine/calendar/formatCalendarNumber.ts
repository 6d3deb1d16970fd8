/*
 * Writes a calendar value as text, using the measure's format and the scale fitted to the days
 * shown.
 */
import { MISSING_NUMBER } from '@/shared/insights/numbers/numberFormats'
import { writeAmount } from '@/shared/insights/numbers/writeAmount'
import type { CalendarHeatmapResult } from './calendarHeatmap'

/** A value of the calendar's measure, in the user's locale. */
export const formatCalendarNumber = (
  value: number | null,
  { measureFormat: format = {}, numberScale }: Pick<CalendarHeatmapResult, 'measureFormat' | 'numberScale'>,
  compact = false,
): string => {
  if (value === null || !Number.isFinite(value)) return MISSING_NUMBER
  // An explicit `isFraction` in the format wins, even when false.
  return writeAmount(value, format, { isFraction: format.isFraction ?? numberScale.isFraction, compact })
}
