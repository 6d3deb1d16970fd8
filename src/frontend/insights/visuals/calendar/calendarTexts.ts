/*
 * Writes the dates, weekdays and values of the calendar as text, for the screen and for the
 * exports. Dates are handled as epoch days or their parts, and numbers go through the shared
 * formatters with the model's settings.
 */
import type { CalendarWeekStart } from '@/shared/insights/calendarConfig'
import {
  type CalendarDayParts,
  dayOfWeekToRow,
  epochDayToParts,
  isoDayToEpochDay,
} from '@/shared/insights/engine/calendar/calendarDays'
import type { CalendarGrid, CalendarHeatmapResult } from '@/shared/insights/engine/calendar/calendarHeatmap'
import { formatCalendarNumber } from '@/shared/insights/engine/calendar/formatCalendarNumber'
import { MONTH_SHORT_NAMES } from '@/shared/insights/engine/values/months'
import { formatInsightNumber } from '@/shared/insights/numbers/formatInsightNumber'

/**
 * Indexed by dayOfWeek, where 0 is Sunday whatever day the week starts on.
 */
export const DAY_OF_WEEK_FULL = ['Sunday', 'Monday', 'Tuesday', 'Wednesday', 'Thursday', 'Friday', 'Saturday']

const shortWeekday = (dayOfWeek: number): string => DAY_OF_WEEK_FULL[dayOfWeek]?.slice(0, 3) ?? ''

/**
 * Labels Monday, Wednesday and Friday only. The week start moves their rows, not the choice of
 * days.
 */
export const listWeekdayLabels = (weekStart: CalendarWeekStart) =>
  [1, 3, 5].map((day) => ({ label: shortWeekday(day), row: dayOfWeekToRow(day, weekStart) }))

/** "Wed, Mar 5, 2025" */
export const formatUtcPrettyDate = ({ dayOfWeek, month, dayOfMonth, year }: CalendarDayParts): string =>
  `${shortWeekday(dayOfWeek)}, ${MONTH_SHORT_NAMES[month]} ${dayOfMonth}, ${year}`

/** "Mar 5" */
export const formatUtcShortDate = (isoDay: string): string => {
  // The month counts from zero here, so it indexes the names directly: March is 2.
  const { month, dayOfMonth } = epochDayToParts(isoDayToEpochDay(isoDay))
  return `${MONTH_SHORT_NAMES[month]} ${dayOfMonth}`
}

/** A value in full, as the other visuals write it. */
export const formatValue = (
  value: number | null,
  { measureFormat, numberScale }: CalendarHeatmapResult,
): string => formatInsightNumber(value, measureFormat, { scale: numberScale })

export const describeYear = ({ yearTotal, activeDays }: CalendarGrid, model: CalendarHeatmapResult): string =>
  `${formatCalendarNumber(yearTotal, model, true)} · ${activeDays} active days`
