import type { DateBucket } from '@/shared/insights/dateBucket'
import type { ClassifiedField } from './classifiedField'

/** Its months and quarters then need their year, or those of several years fall together. */
export const crossesYearEnd = ({ stats: { minDate, maxDate } }: ClassifiedField): boolean =>
  minDate?.slice(0, 4) !== maxDate?.slice(0, 4)

/** Quarters, where the user named no bucket. Those of several years would fall together: then months with their year. */
export const quartersOf = (field: ClassifiedField | undefined): DateBucket =>
  field && crossesYearEnd(field) ? 'iso_month' : 'quarter'
