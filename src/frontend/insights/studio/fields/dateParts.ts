import type { DateBucket } from '@/shared/insights/dateBucket'
import type { ClassifiedField } from '@/shared/insights/recognition/classifiedField'
import { crossesYearEnd } from '@/shared/insights/recognition/crossesYearEnd'

export const DATE_BUCKET_LABELS: Record<DateBucket, string> = {
  year: 'Year',
  quarter: 'Quarter',
  month: 'Month',
  week: 'Week',
  day: 'Day',
  iso_month: 'Month & Year',
  iso_day: 'Day & Year',
  raw: 'Exact Date',
}

/** What a date field unfolds into. */
export const DATE_HIERARCHY_PARTS = ['year', 'quarter', 'month', 'week', 'day'] as const

export type DatePart = (typeof DATE_HIERARCHY_PARTS)[number]

export const hasParseableDates = (field: ClassifiedField | undefined): boolean =>
  field?.kind === 'date' && field.stats.minDate !== undefined

/** "OrderDate · Quarter". A bucket that only a newer version knows goes by its stored word. */
export const nameWithBucket = (field: string, dateBucket: DateBucket = 'raw'): string =>
  dateBucket === 'raw' ? field : `${field} · ${DATE_BUCKET_LABELS[dateBucket] ?? dateBucket}`

/** The usual bucket by month. If the dates cross a year's end, it keeps each year's January apart. */
export const monthsOf = (field: ClassifiedField | undefined): DateBucket =>
  field && crossesYearEnd(field) ? 'iso_month' : 'month'
