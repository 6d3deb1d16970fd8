import { getOrMake } from '@/shared/getOrMake'
import type { DateBucket } from '@/shared/insights/dateBucket'
import { cellLabel, isBlank } from './cells'
import { MONTH_SHORT_NAMES } from './months'
import { MS_PER_DAY, parseUtcDate } from './parseUtcDate'

/** An ISO-8601 week, in UTC, belongs to the year of its Thursday. */
const thursdayOf = (date: Date): Date => {
  const weekday = date.getUTCDay() || 7
  return new Date(Date.UTC(date.getUTCFullYear(), date.getUTCMonth(), date.getUTCDate() + 4 - weekday))
}

/** 1 to 53 */
const getIsoWeekNumber = (date: Date): number => {
  const thursday = thursdayOf(date)
  const newYear = Date.UTC(thursday.getUTCFullYear(), 0, 1)
  return Math.ceil(((thursday.getTime() - newYear) / MS_PER_DAY + 1) / 7)
}

/** Only `alignYear` chooses `week_year`: the year that a week belongs to. */
type LabelBucket = DateBucket | 'week_year'

export interface Bucketed {
  field: string
  dateBucket?: LabelBucket
}

/**
 * Beside weeks, a year is theirs: 29 December 2025 lies in the first week of 2026. Months and quarters keep the
 * calendar's year, or a December would hold days of two.
 */
export const alignYear = <Item extends Bucketed>(
  item: Item,
  beside: readonly (Bucketed | undefined)[],
): Omit<Item, 'dateBucket'> & Bucketed => {
  const has = (...buckets: LabelBucket[]) =>
    beside.some((other) => other?.field === item.field && buckets.includes(other.dateBucket ?? 'raw'))
  const isOfWeeks = item.dateBucket === 'year' && has('week') && !has('quarter', 'month', 'iso_month')
  return isOfWeeks ? { ...item, dateBucket: 'week_year' } : item
}

const twoDigits = (value: number): string => String(value).padStart(2, '0')

const formatIsoMonth = (date: Date): string =>
  `${String(date.getUTCFullYear()).padStart(4, '0')}-${twoDigits(date.getUTCMonth() + 1)}`

export const formatIsoDay = (date: Date): string => `${formatIsoMonth(date)}-${twoDigits(date.getUTCDate())}`

const formatMonth = (date: Date): string => MONTH_SHORT_NAMES[date.getUTCMonth()] ?? ''

const LABELS: Record<Exclude<LabelBucket, 'raw'>, (date: Date) => string> = {
  week_year: (date) => String(thursdayOf(date).getUTCFullYear()),
  year: (date) => String(date.getUTCFullYear()),
  quarter: (date) => `QTR${Math.floor(date.getUTCMonth() / 3) + 1}`,
  month: formatMonth,
  week: (date) => `Wk ${getIsoWeekNumber(date)}`,
  day: (date) => `${formatMonth(date)} ${date.getUTCDate()}`,
  iso_day: formatIsoDay,
  iso_month: formatIsoMonth,
}

/** The label of the group that a cell falls into. Anything but a date keeps its own text. */
export const bucketValue = (value: unknown, bucket: LabelBucket = 'raw'): string => {
  if (isBlank(value)) return cellLabel(value)
  if (bucket === 'raw')
    return value instanceof Date && parseUtcDate(value) ? formatIsoDay(value) : cellLabel(value)
  const format = Object.hasOwn(LABELS, bucket) ? LABELS[bucket] : undefined
  const date = format && parseUtcDate(value)
  return date ? format(date) : cellLabel(value)
}

/** Days that not every month has are left out, as they have to be checked. Without a zone a time is in UTC. */
const UTC_TIME_RE =
  /^[1-9]\d{3}-(?:0[1-9]|1[0-2])-(?:[01][1-9]|10|2[0-8])[T ](?:[01]\d|2[0-3]):[0-5]\d(?::[0-5]\d(?:\.\d+)?)?Z?$/

/**
 * `bucketValue` for a column, with each day read once: buckets are made of whole days, and a text in
 * UTC begins with its day.
 */
export const createBucketReader = (bucket: LabelBucket = 'raw'): ((value: unknown) => string) => {
  if (bucket === 'raw') return (value) => bucketValue(value)
  const labels = new Map<unknown, string>()
  return (value) => {
    const key = typeof value === 'string' && UTC_TIME_RE.test(value) ? value.slice(0, 10) : value
    return getOrMake(labels, key, () => bucketValue(key, bucket))
  }
}
