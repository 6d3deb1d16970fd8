import { MONTH_SHORT_NAMES } from '@/shared/insights/engine/values/months'
import type { DateScalar } from './cellScalar'

const EXCEL_EPOCH_UTC_MS = Date.UTC(1899, 11, 30)
const DAY_MS = 86_400_000
/** Serials count a 29 February 1900 that never was, so the days before it are one off. */
const PHANTOM_LEAP_DAY = 60

const ISO_DATE_RE = /^(\d{4})-(\d\d)-(\d\d)(?:[T\s]\d\d:\d\d(?::\d\d)?(?:\.\d+)?(?:Z|[+-]\d\d:?\d\d)?)?$/
const US_DATE_RE = /^(\d\d?)\/(\d\d?)\/(\d{4})$/

/** `month` is 1 to 12. */
export interface Ymd {
  year: number
  month: number
  day: number
}

/** Nothing for a serial beyond the reach of the calendar. */
export const excelSerialToYmd = (serial: number): Ymd | undefined => {
  const days = Math.floor(serial)
  const date = new Date(
    EXCEL_EPOCH_UTC_MS + (days >= 1 && days < PHANTOM_LEAP_DAY ? days + 1 : days) * DAY_MS,
  )
  if (Number.isNaN(date.getTime())) return undefined
  return { year: date.getUTCFullYear(), month: date.getUTCMonth() + 1, day: date.getUTCDate() }
}

/** Months and days beyond their ranges carry over. The year is 100 or more. */
export const ymdToExcelSerial = (year: number, month: number, day: number): number => {
  const days = (Date.UTC(year, month - 1, day) - EXCEL_EPOCH_UTC_MS) / DAY_MS
  return days >= 1 && days <= PHANTOM_LEAP_DAY ? days - 1 : days
}

const padded = (value: number, length: number): string => String(value).padStart(length, '0')

export const formatYmdIso = ({ year, month, day }: Ymd): string =>
  `${padded(year, 4)}-${padded(month, 2)}-${padded(day, 2)}`

export const formatDateMediumFromYmd = ({ year, month, day }: Ymd): string =>
  `${MONTH_SHORT_NAMES[month - 1] ?? 'Jan'} ${day}, ${year}`

export const dateScalar = (ymd: Ymd): DateScalar => ({
  kind: 'date',
  serial: ymdToExcelSerial(ymd.year, ymd.month, ymd.day),
  iso: formatYmdIso(ymd),
})

const writtenYmd = (text: string): Ymd | undefined => {
  const iso = ISO_DATE_RE.exec(text)
  if (iso) return { year: Number(iso[1]), month: Number(iso[2]), day: Number(iso[3]) }
  const us = US_DATE_RE.exec(text)
  return us ? { year: Number(us[3]), month: Number(us[1]), day: Number(us[2]) } : undefined
}

/** Reads YYYY-MM-DD, whose time of day is dropped, and M/D/YYYY. */
export const parseDateString = (text: string): DateScalar | undefined => {
  const ymd = writtenYmd(text.trim())
  if (!ymd || ymd.year < 100) return undefined
  const date = new Date(Date.UTC(ymd.year, ymd.month - 1, ymd.day))
  const isInCalendar = date.getUTCMonth() === ymd.month - 1 && date.getUTCDate() === ymd.day
  return isInCalendar ? dateScalar(ymd) : undefined
}
