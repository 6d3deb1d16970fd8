/*
 * Reads the calendar's cross-filter as sets of days and months, and works out the next filter when
 * a day or month is clicked. Nothing here keeps state: the caller passes in the selection and the
 * anchor, and must hold on to the returned anchor for the next click.
 */
import type { CrossFilter } from '@/shared/insights/crossFilter'
import {
  epochDayToIsoDay,
  isoDayToEpochDay,
  isoMonthOf,
} from '@/shared/insights/engine/calendar/calendarDays'
import type { CalendarMonthLabel } from '@/shared/insights/engine/calendar/calendarHeatmap'

/** The most days that one click selects. */
const LONGEST_RANGE = 366

/** What the calendar's own cross-filter holds: days or months, never both. */
export interface CalendarSelection {
  selectedDaySet: ReadonlySet<string>
  selectedMonthSet: ReadonlySet<string>
}

export const readSelection = (filter: CrossFilter | undefined): CalendarSelection => {
  // A filter has one bucket, so at most one of the two sets is filled. A missing filter or another
  // bucket gives empty sets.
  const valuesIf = (bucket: string) => new Set(filter?.dateBucket === bucket ? filter.values.map(String) : [])
  return { selectedDaySet: valuesIf('iso_day'), selectedMonthSet: valuesIf('iso_month') }
}

export const hasSelection = ({ selectedDaySet, selectedMonthSet }: CalendarSelection): boolean =>
  selectedDaySet.size + selectedMonthSet.size > 0

export const isSelected = ({ selectedDaySet, selectedMonthSet }: CalendarSelection, date: string): boolean =>
  selectedDaySet.has(date) || selectedMonthSet.has(isoMonthOf(date))

/** The filter for the other tiles, and its text for screen readers. Without values, clears the filter. */
export interface CalendarChoice {
  dateBucket: 'iso_day' | 'iso_month'
  values: string[]
  announcement?: string
}

export type Modifiers = Pick<MouseEvent, 'shiftKey' | 'ctrlKey' | 'metaKey'>

/** `anchor` is the day from which a range spans, before the click and after it. */
export const chooseDay = (
  { selectedDaySet }: CalendarSelection,
  anchor: string | undefined,
  date: string,
  { shiftKey, ctrlKey, metaKey }: Modifiers,
): CalendarChoice & { anchor?: string } => {
  const choice = (values: string[], announcement: string) => ({
    dateBucket: 'iso_day' as const,
    values,
    announcement: values.length > 0 ? announcement : 'Cleared date filter',
  })
  // Shift is tested first and so wins over Ctrl. Without an anchor the click falls through to the
  // cases below.
  if (shiftKey && anchor) {
    const [from, to] = [isoDayToEpochDay(anchor), isoDayToEpochDay(date)]
    // The 1 counts both ends: 2024-02-28 to 2024-03-01 differ by 2 and make 3 days.
    const length = Math.min(Math.abs(to - from) + 1, LONGEST_RANGE)
    const range = Array.from({ length }, (_, index) => epochDayToIsoDay(Math.min(from, to) + index))
    // The anchor stays, so another Shift click spans from the same day again.
    return { ...choice(range, `Filtered range ${range[0]} to ${range.at(-1)}`), anchor }
  }
  if (ctrlKey || metaKey) {
    const toggled = new Set(selectedDaySet)
    // delete returns false if the day was not in the set, and then it is added.
    if (!toggled.delete(date)) toggled.add(date)
    // ISO days sort as text into date order.
    return { ...choice([...toggled].sort(), `Filtered ${toggled.size} selected days`), anchor: date }
  }
  // Clearing returns no anchor, so a Shift click after it counts as a plain click.
  return selectedDaySet.size === 1 && selectedDaySet.has(date)
    ? choice([], '')
    : { ...choice([date], `Filtered day ${date}`), anchor: date }
}

export const chooseMonth = (
  { selectedMonthSet }: CalendarSelection,
  { isoMonth, label, year }: CalendarMonthLabel,
): CalendarChoice =>
  selectedMonthSet.size === 1 && selectedMonthSet.has(isoMonth)
    ? { dateBucket: 'iso_month', values: [], announcement: 'Cleared month filter' }
    : { dateBucket: 'iso_month', values: [isoMonth], announcement: `Filtered month ${label} ${year}` }
