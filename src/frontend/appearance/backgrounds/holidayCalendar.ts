import {
  HOLIDAY_BACKGROUND_PRESETS,
  type HolidayBackgroundPreset,
} from '@/shared/appearance/backgroundPresets'
import { once } from '@/shared/once'

export interface HolidayOccurrence {
  preset: HolidayBackgroundPreset
  /** "YYYY-MM-DD" */
  dateStr: string
  /** Negative once the day is past. */
  daysUntil: number
  /** Names this year's holiday only, so that hiding it doesn't hide the next year's. */
  occurrenceKey: string
}

/** Days since 1970. Counted on the UTC calendar, where no change of the clocks makes a day longer or shorter. */
type Day = number

const DAY_MS = 86_400_000
const [SUNDAY, MONDAY, THURSDAY] = [0, 1, 4]

const NEW_YEARS = 'scenic-holiday-newyears'
const HANUKKAH = 'scenic-holiday-hanukkah'
const CHRISTMAS = 'scenic-holiday-christmas'

/** January is month 1. */
const toDay = (year: number, month: number, day: number): Day => Date.UTC(year, month - 1, day) / DAY_MS

const toDateStr = (day: Day): string => new Date(day * DAY_MS).toISOString().slice(0, 10)

export const getLocalTodayIso = (moment = new Date()): string =>
  toDateStr(toDay(moment.getFullYear(), moment.getMonth() + 1, moment.getDate()))

const weekdayFrom = (day: Day, weekday: number): Day =>
  day + ((weekday - new Date(day * DAY_MS).getUTCDay() + 7) % 7)

const getNthWeekdayOfMonth = (year: number, month: number, weekday: number, nth: number): Day =>
  weekdayFrom(toDay(year, month, 1), weekday) + (nth - 1) * 7

const getLastWeekdayOfMonth = (year: number, month: number, weekday: number): Day =>
  weekdayFrom(toDay(year, month + 1, 1) - 7, weekday)

/** The anonymous Gregorian computus, with its customary letters. */
const getEasterSunday = (year: number): Day => {
  const div = (dividend: number, divisor: number) => Math.floor(dividend / divisor)
  const [a, b, c] = [year % 19, div(year, 100), year % 100]
  const g = div(b - div(b + 8, 25) + 1, 3)
  const h = (19 * a + b - div(b, 4) - g + 15) % 30
  const l = (32 + 2 * (b % 4) + 2 * div(c, 4) - h - (c % 4)) % 7
  const m = div(a + 11 * h + 22 * l, 451)
  return toDay(year, 3, 22) + h + l - 7 * m
}

const getHebrewDate = once(
  () => new Intl.DateTimeFormat('en-u-ca-hebrew', { day: 'numeric', month: 'long', timeZone: 'UTC' }),
)

/** 25 Kislev, the first full day. */
const getHanukkahStartDate = (year: number): Day[] => {
  for (let day = toDay(year, 11, 1); day <= toDay(year, 12, 31); day++) {
    const text = getHebrewDate().format(day * DAY_MS)
    if (text.includes('25') && text.includes('Kislev')) return [day]
  }
  return []
}

const HOLIDAY_DATES: Record<string, (year: number, region: string | null) => Day[]> = {
  [NEW_YEARS]: (year) => [toDay(year, 1, 1)],
  'scenic-holiday-valentines': (year) => [toDay(year, 2, 14)],
  'scenic-holiday-stpatricks': (year) => [toDay(year, 3, 17)],
  'scenic-holiday-easter': (year) => [getEasterSunday(year)],
  'scenic-holiday-mothersday': (year) => [getNthWeekdayOfMonth(year, 5, SUNDAY, 2)],
  'scenic-holiday-memorialday': (year) => [getLastWeekdayOfMonth(year, 5, MONDAY)],
  'scenic-holiday-fathersday': (year) => [getNthWeekdayOfMonth(year, 6, SUNDAY, 3)],
  'scenic-holiday-canadaday': (year) => [toDay(year, 7, 1)],
  'scenic-holiday-july4': (year) => [toDay(year, 7, 4)],
  'scenic-holiday-laborday': (year) => [getNthWeekdayOfMonth(year, 9, MONDAY, 1)],
  'scenic-holiday-halloween': (year) => [toDay(year, 10, 31)],
  'scenic-holiday-veteransday': (year) => [toDay(year, 11, 11)],
  'scenic-holiday-thanksgiving': (year, region) => [
    ...(region === 'US' ? [] : [getNthWeekdayOfMonth(year, 10, MONDAY, 2)]),
    ...(region === 'CA' ? [] : [getNthWeekdayOfMonth(year, 11, THURSDAY, 4)]),
  ],
  [HANUKKAH]: getHanukkahStartDate,
  [CHRISTMAS]: (year) => [toDay(year, 12, 25)],
}

/** Those of last year, this year and the next. */
const listOccurrences = (
  preset: HolidayBackgroundPreset,
  todayIso: string,
  region: string | null,
): HolidayOccurrence[] => {
  const today = new Date(todayIso)
  return [-1, 0, 1].flatMap((offset) => {
    const year = today.getUTCFullYear() + offset
    return (HOLIDAY_DATES[preset.id]?.(year, region) ?? []).map((day) => ({
      preset,
      dateStr: toDateStr(day),
      daysUntil: day - today.getTime() / DAY_MS,
      occurrenceKey: `${year}-${preset.id}`,
    }))
  })
}

const isObservedIn = ({ regions }: HolidayBackgroundPreset, region: string | null): boolean =>
  !regions || (region !== null && regions.includes(region))

const isWithinAutoApplyWindow = ({ preset, daysUntil }: HolidayOccurrence): boolean => {
  const [daysBefore = 7, daysAfter = 1] = { [NEW_YEARS]: [5, 1], [HANUKKAH]: [2, 7] }[preset.id] ?? []
  return daysUntil <= daysBefore && -daysUntil <= daysAfter
}

const getAutoTieBreakPriority = ({ preset }: HolidayOccurrence): number =>
  ({ [CHRISTMAS]: 0, [NEW_YEARS]: 1, [HANUKKAH]: 10 })[preset.id] ?? 5

/** Of two that are equally far, the one that is still to come. */
const nearestFirst = (a: HolidayOccurrence, b: HolidayOccurrence): number =>
  Math.abs(a.daysUntil) - Math.abs(b.daysUntil) ||
  b.daysUntil - a.daysUntil ||
  getAutoTieBreakPriority(a) - getAutoTieBreakPriority(b)

/** The holiday that may dress the home view today. While the region is unknown, only one that is kept everywhere. */
export const getActiveAutoHoliday = (todayIso: string, region: string | null): HolidayOccurrence | null =>
  HOLIDAY_BACKGROUND_PRESETS.filter((preset) => preset.autoApplyOnHome && isObservedIn(preset, region))
    .flatMap((preset) => listOccurrences(preset, todayIso, region))
    .filter(isWithinAutoApplyWindow)
    .sort(nearestFirst)[0] ?? null

/** From a week ago to six weeks ahead, by date. While the region is unknown, those of every region. */
export const getInSeasonHolidays = (todayIso: string, region: string | null): HolidayOccurrence[] =>
  HOLIDAY_BACKGROUND_PRESETS.filter((preset) => region === null || isObservedIn(preset, region))
    .flatMap((preset) =>
      listOccurrences(preset, todayIso, region)
        .filter(({ daysUntil }) => daysUntil >= -7 && daysUntil <= 42)
        .sort(nearestFirst)
        .slice(0, 1),
    )
    .sort((a, b) => a.daysUntil - b.daysUntil || a.preset.id.localeCompare(b.preset.id))
