/*
 * Turns the client's interval objects into text, days with a time or years with months, and hands
 * back other values unchanged.
 */
import oracledb from 'oracledb'

/** Intervals as the server writes them, and takes them in an edit. */

const toPair = (value: number): string => String(Math.abs(value)).padStart(2, '0')

/**
 * One negative part marks the whole interval, because the parts themselves are written without
 * their signs.
 */
const getSign = (...parts: number[]): string => (parts.some((part) => part < 0) ? '-' : '')

export const readDayInterval = (value: unknown): unknown => {
  if (!(value instanceof oracledb.IntervalDS)) return value
  const { days = 0, hours = 0, minutes = 0, seconds = 0, fseconds: nanoseconds = 0 } = value
  const sign = getSign(days, hours, minutes, seconds, nanoseconds)
  const time = [hours, minutes, seconds].map(toPair).join(':')
  // Padding must come before trimming: 5000000 becomes 005000000, then 005. Zero ends up empty,
  // which also drops the point.
  const fraction = String(Math.abs(nanoseconds)).padStart(9, '0').replace(/0+$/, '')
  return `${sign}${Math.abs(days)} ${time}${fraction && `.${fraction}`}`
}

export const readYearInterval = (value: unknown): unknown => {
  if (!(value instanceof oracledb.IntervalYM)) return value
  const { years = 0, months = 0 } = value
  return `${getSign(years, months)}${Math.abs(years)}-${toPair(months)}`
}
