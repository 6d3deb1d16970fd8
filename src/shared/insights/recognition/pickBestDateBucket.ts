import type { DateBucket } from '@/shared/insights/dateBucket'
import { MS_PER_DAY, parseUtcDate } from '@/shared/insights/engine/values/parseUtcDate'
import type { ClassifiedField } from './classifiedField'
import { crossesYearEnd } from './crossesYearEnd'

/**
 * Days for up to three months, else months; with their year where the dates need it. Dates that all stand for a
 * month, or for a year, are shown as such.
 */
export const pickBestDateBucket = (field: ClassifiedField): DateBucket => {
  const { step } = field.stats
  if (step === 'year') return step
  const from = parseUtcDate(field.stats.minDate)?.getTime() ?? 0
  const to = parseUtcDate(field.stats.maxDate)?.getTime() ?? 0
  const days = (to - from) / MS_PER_DAY
  const isDaily = step !== 'month' && days > 2 && days <= 90
  if (crossesYearEnd(field)) return isDaily ? 'iso_day' : 'iso_month'
  return isDaily ? 'day' : 'month'
}
