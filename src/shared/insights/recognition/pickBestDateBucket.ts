import type { DateBucket } from '@/shared/insights/dateBucket'
import { MS_PER_DAY, parseUtcDate } from '@/shared/insights/engine/values/parseUtcDate'
import type { ClassifiedField } from './classifiedField'

/**
 * Days for up to three months, else months. Dates that all stand for a month, or for a year, are shown as such. Months
 * and days that the program proposes carry their year: the next rows may bring another January.
 */
export const pickBestDateBucket = ({ stats: { step, minDate, maxDate } }: ClassifiedField): DateBucket => {
  if (step === 'year') return step
  const from = parseUtcDate(minDate)?.getTime() ?? 0
  const days = ((parseUtcDate(maxDate)?.getTime() ?? 0) - from) / MS_PER_DAY
  return step !== 'month' && days > 0 && days <= 90 ? 'iso_day' : 'iso_month'
}
