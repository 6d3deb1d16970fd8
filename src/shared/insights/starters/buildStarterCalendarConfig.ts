/*
 * Derives a first calendar setup from classified columns and whatever the shelves already hold.
 * The date and the measure are picked independently, and either may come back undefined. Existing
 * settings only pass through normalization and play no part in the choice.
 */
import type { CalendarConfig } from '@/shared/insights/calendarConfig'
import { normalizeCalendarConfig } from '@/shared/insights/configs/normalizeCalendarConfig'
import type { InsightEncoding } from '@/shared/insights/insightEncoding'
import type { ClassifiedField } from '@/shared/insights/recognition/classifiedField'
import type { ShelfItem } from '@/shared/insights/shelfItem'
import { pickStarterMeasure } from './pickStarterMeasure'

export interface CalendarStarter {
  calendarConfig: CalendarConfig
  dateField?: ShelfItem
  measureField?: ShelfItem
}

/** The days and the figure of an activity calendar. */
export const buildStarterCalendarConfig = (
  classifiedFields: ClassifiedField[],
  encoding: InsightEncoding = { y: [] },
  existing: Partial<CalendarConfig> = {},
): CalendarStarter => {
  const field = pickDateField(classifiedFields, encoding)
  return {
    calendarConfig: normalizeCalendarConfig(existing),
    dateField: field === undefined ? undefined : { field },
    measureField: pickStarterMeasure(classifiedFields, encoding),
  }
}

const pickDateField = (classifiedFields: ClassifiedField[], { x }: InsightEncoding): string | undefined => {
  // A bucketed shelf item wins even if its column isn't classified as a date; an unbucketed or raw
  // one must be among the dates.
  const dates = classifiedFields.filter(({ kind }) => kind === 'date')
  const isBucketed = x?.dateBucket !== undefined && x.dateBucket !== 'raw'
  if (x && (isBucketed || dates.some(({ name }) => name === x.field))) return x.field
  // The date with the most distinct values wins, so 30 beats 5; without dates this gives
  // undefined.
  return dates.toSorted((a, b) => b.stats.distinctCount - a.stats.distinctCount)[0]?.name
}
