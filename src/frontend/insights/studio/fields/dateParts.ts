import type { DateBucket } from '@/shared/insights/dateBucket'
import type { ClassifiedField } from '@/shared/insights/recognition/classifiedField'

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
