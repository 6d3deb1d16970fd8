import { getOrMake } from '@/shared/getOrMake'
import type { CalendarWeekStart } from '@/shared/insights/calendarConfig'
import { formatIsoDay } from '@/shared/insights/engine/values/bucketValue'
import { MS_PER_DAY, parseUtcDate } from '@/shared/insights/engine/values/parseUtcDate'

/** A calendar day in UTC. */
export interface CalendarDayParts {
  /** Days since 1970. */
  epochDay: number
  /** `YYYY-MM-DD` */
  date: string
  year: number
  /** 0 is January. */
  month: number
  dayOfMonth: number
  /** 0 is Sunday. */
  dayOfWeek: number
}

export const epochDayToParts = (epochDay: number): CalendarDayParts => {
  const date = new Date(epochDay * MS_PER_DAY)
  return {
    epochDay,
    date: formatIsoDay(date),
    year: date.getUTCFullYear(),
    month: date.getUTCMonth(),
    dayOfMonth: date.getUTCDate(),
    dayOfWeek: date.getUTCDay(),
  }
}

export const epochDayToIsoDay = (epochDay: number): string => epochDayToParts(epochDay).date

export const isoDayToEpochDay = (isoDay: string): number => Date.parse(isoDay) / MS_PER_DAY

export const isoMonthOf = (isoDay: string): string => isoDay.slice(0, 7)

export const newYearOf = (year: number): number => Date.UTC(year, 0, 1) / MS_PER_DAY

export const dayOfWeekToRow = (dayOfWeek: number, weekStart: CalendarWeekStart): number =>
  weekStart === 'monday' ? (dayOfWeek + 6) % 7 : dayOfWeek

/** A time without an offset never moves its day. */
const FAST_ISO_DAY_RE = /^\d{4}-\d{2}-\d{2}(?:$|[T\s]\d{2}:\d{2}(?::\d{2}(?:\.\d+)?)?Z?$)/

const parseEpochDay = (value: unknown): number | null => {
  const date = parseUtcDate(value)
  // A year that can't be written in four digits is no date that anybody meant.
  const isWritable = date && date.getUTCFullYear() >= 100 && date.getUTCFullYear() <= 9999
  return isWritable ? Math.floor(date.getTime() / MS_PER_DAY) : null
}

/** Gives the day of a cell, or null. It reads each written day once. */
export const createDayReader = (): ((value: unknown) => number | null) => {
  const known = new Map<string, number | null>()
  return (value) => {
    if (typeof value !== 'string') return parseEpochDay(value)
    const text = value.trim()
    const written = FAST_ISO_DAY_RE.test(text) ? text.slice(0, 10) : text
    return getOrMake(known, written, () => parseEpochDay(written))
  }
}
