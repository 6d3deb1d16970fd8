import type { ClassifiedField } from './classifiedField'

/** Its months and quarters then need their year, or those of several years fall together. */
export const crossesYearEnd = ({ stats: { minDate, maxDate } }: ClassifiedField): boolean =>
  minDate?.slice(0, 4) !== maxDate?.slice(0, 4)
