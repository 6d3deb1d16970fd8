import type { DateBucket } from '@/shared/insights/dateBucket'
import type { ClassifiedField } from './classifiedField'

/** Whether the dates span several years, so that months and quarters need their year to be told apart. */
export const crossesYearEnd = ({ stats: { minDate, maxDate } }: ClassifiedField): boolean =>
  minDate?.slice(0, 4) !== maxDate?.slice(0, 4)

/** Quarters by default, but months with their year when the dates span several years. */
export const quartersOf = (field: ClassifiedField | undefined): DateBucket =>
  field && crossesYearEnd(field) ? 'iso_month' : 'quarter'
