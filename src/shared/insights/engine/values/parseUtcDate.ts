/** A smaller number is a year, a day's serial number or a count of seconds. */
const LEAST_MILLISECONDS = 1e11
const YEAR_2200 = 7_258_118_400_000

export const MS_PER_DAY = 86_400_000

export const ISO_DATE_ONLY_RE = /^(\d{4})[-/](\d{1,2})(?:[-/](\d{1,2}))?$/
const ISO_DATETIME_RE =
  /^(\d{4})[-/](\d{1,2})[-/](\d{1,2})[T\s](\d{1,2}):(\d{2})(?::(\d{2})(?:\.(\d+))?)?(Z|[+-]\d{2}:?\d{2})?$/i

const MONTH_WORD =
  '(?:jan(?:uary)?|feb(?:ruary)?|mar(?:ch)?|apr(?:il)?|may|june?|july?|aug(?:ust)?|sept?(?:ember)?|oct(?:ober)?|nov(?:ember)?|dec(?:ember)?)'
/**
 * "Mar 5, 2024", "Tue, 05 Mar 2024 10:00 GMT", "05-Mar-2024", "2024/3/5 2:30 PM"; not "Item 2024". Nor "3/5/2024",
 * whose month only its column can tell.
 */
const WRITTEN_DATE_RE = new RegExp(
  `^(?:(?:mon|tue|wed|thu|fri|sat|sun)[a-z]*,?\\s+)?(?:(?:\\d{1,4}[-\\s]+)?${MONTH_WORD}\\b|\\d{4}[-/.]\\d{1,2}[-/.]\\d{1,2}\\b)`,
  'i',
)
/** Enough for a day, month and zone in words. Longer texts would take too long to search. */
const LONGEST_WRITTEN_DATE = 100
const ZONE_AFTER_TIME_RE = /:\d\d.*(?:[+-]\d\d|[a-z]{3})/i

const validOrNull = (date: Date): Date | null => (Number.isNaN(date.getTime()) ? null : date)

/** The UTC midnight of a day, or null when the calendar has no such day. */
const readDay = (year: number, month: number, day: number): number | null => {
  if (year < 100 || month < 1 || month > 12 || day < 1) return null
  const time = Date.UTC(year, month - 1, day)
  return day <= 28 || new Date(time).getUTCDate() === day ? time : null
}

const readOffset = (zone: string): number => {
  const minutes = Number(zone.slice(1, 3)) * 60 + Number(zone.slice(-2))
  return zone.startsWith('-') ? -minutes : minutes
}

const readDateTime = (parts: RegExpExecArray): Date | null => {
  const [, year, month, day, hour, minute, second = '0', fraction = '0', zone] = parts
  const midnight = readDay(Number(year), Number(month), Number(day))
  if (midnight === null) return null
  const seconds = Number(hour) * 3600 + Number(minute) * 60 + Number(second)
  // Without a zone, times such as 24:00 carry over into the next day.
  if (!zone) return new Date(midnight + seconds * 1000)
  if (Number(minute) > 59 || Number(second) > 59 || seconds > 86_400) return null
  const offset = zone.toUpperCase() === 'Z' ? 0 : readOffset(zone)
  return new Date(midnight + seconds * 1000 + Math.trunc(Number(`0.${fraction}`) * 1000) - offset * 60_000)
}

/** The platform reads a text without a zone in local time, which would move its day. */
const readWrittenDate = (text: string): Date | null => {
  if (text.length < 6 || text.length > LONGEST_WRITTEN_DATE) return null
  if (!/\d{4}/.test(text) || !WRITTEN_DATE_RE.test(text)) return null
  return validOrNull(new Date(ZONE_AFTER_TIME_RE.test(text) ? text : `${text} UTC`))
}

const readText = (text: string): Date | null => {
  const dateOnly = ISO_DATE_ONLY_RE.exec(text)
  if (dateOnly) {
    const midnight = readDay(Number(dateOnly[1]), Number(dateOnly[2]), Number(dateOnly[3] ?? 1))
    return midnight === null ? null : new Date(midnight)
  }
  const dateTime = ISO_DATETIME_RE.exec(text)
  return dateTime ? readDateTime(dateTime) : readWrittenDate(text)
}

/** The instant that a cell names, or null. A text without a zone is in UTC, a number in milliseconds. */
export const parseUtcDate = (value: unknown): Date | null => {
  if (typeof value === 'string') return readText(value.trim())
  if (value instanceof Date) return validOrNull(value)
  if (typeof value !== 'number' || Math.abs(value) < LEAST_MILLISECONDS || value > YEAR_2200) return null
  return validOrNull(new Date(value))
}
