/*
 * Groups rows by UTC day and keeps an open accumulator for each day, not a finished number. The
 * caller can therefore finalize single days and also ask `totalOf` for a month, a year or the
 * whole range, without going through the rows again. `readMeasure` settles the aggregation first,
 * because both the accumulators and the final step depend on it.
 */
import type { RowValues } from '@/shared/data/cellValue'
import { getOrMake } from '@/shared/getOrMake'
import { cellReader, plainCellText } from '@/shared/grid/rows/cellText'
import { measureReader } from '@/shared/insights/engine/chart/readMeasures'
import {
  createAccumulator,
  finalizeAccumulator,
  mergeAccumulators,
  updateAccumulator,
} from '@/shared/insights/engine/rows/accumulator'
import { formatShelfLabel } from '@/shared/insights/engine/shelf/formatShelfLabel'
import { isBlank } from '@/shared/insights/engine/values/cells'
import type { InsightEncoding } from '@/shared/insights/insightEncoding'
import { ROW_COUNT } from '@/shared/insights/recognition/countRows'
import type { ShelfItem } from '@/shared/insights/shelfItem'
import { createDayReader } from './calendarDays'
import type { CalendarHeatmapResult } from './calendarHeatmap'

type CalendarMeasure = Pick<
  CalendarHeatmapResult,
  'measureField' | 'measureLabel' | 'aggregation' | 'measureFormat'
>

const RECORDS: CalendarMeasure = {
  measureField: null,
  measureLabel: 'Records',
  aggregation: 'COUNT',
  measureFormat: { style: 'number', decimals: 0 },
}

const readMeasure = (item: ShelfItem | undefined): CalendarMeasure => {
  // Without a field the rows themselves are counted.
  if (!item?.field) return RECORDS
  // A day holds many rows, so a measure without an aggregation is summed.
  const aggregation = !item.aggregation || item.aggregation === 'NONE' ? 'SUM' : item.aggregation
  const measureLabel = formatShelfLabel({ ...item, aggregation })
  return { measureField: item.field, measureLabel, aggregation, measureFormat: item.format }
}

/** The rows gathered by their day, in one pass. */
export const bucketByDay = (rows: RowValues[], { x, y, tooltip = [] }: InsightEncoding) => {
  const measure = readMeasure(y[0])
  const { aggregation } = measure
  const start = () => createAccumulator(aggregation === 'COUNT_DISTINCT')
  const readDate = cellReader(x?.field ?? '')
  // Must agree with `readMeasure`: where that falls back to `RECORDS`, `ROW_COUNT` is read here.
  const readValue = measureReader(y[0]?.field ? y[0] : ROW_COUNT)
  const tooltipFields = tooltip.map(({ field }) => ({ field, read: cellReader(field) }))
  // One reader for the whole pass, so that rows sharing a written day share its parsed result.
  const toDay = createDayReader()

  const startBucket = () => ({
    accumulator: start(),
    recordCount: 0,
    tooltipTexts: new Map<string, string>(),
  })
  const buckets = new Map<number, ReturnType<typeof startBucket>>()
  let invalidDateCount = 0
  // Without a date field no row is visited, and `invalidDateCount` stays 0.
  for (const row of x?.field ? rows : []) {
    const day = toDay(readDate(row))
    if (day === null) {
      // Such a row enters no bucket, so it is missing from the totals too.
      invalidDateCount++
      continue
    }
    const bucket = getOrMake(buckets, day, startBucket)
    bucket.recordCount++
    updateAccumulator(bucket.accumulator, readValue(row))
    for (const { field, read } of tooltipFields) {
      // The first value that isn't blank stays. A blank one leaves the field open for a later row
      // of the same day.
      const value = bucket.tooltipTexts.has(field) ? undefined : read(row)
      if (!isBlank(value)) bucket.tooltipTexts.set(field, plainCellText(value))
    }
  }

  /** The measure over all rows of these days, which the days' own values don't give. Null without rows. */
  const totalOf = (days: { epochDay: number }[]): number | null => {
    // Days without rows have no bucket and drop out here.
    const filled = days.flatMap(({ epochDay }) => buckets.get(epochDay) ?? [])
    // Merging into a fresh accumulator leaves the days' own ones as they are, so that overlapping
    // totals can be taken. For an average, a day with 2 and 4 and a day with 9 give 15 / 3 = 5,
    // where the mean of the daily averages would be 6.
    const merged = start()
    for (const { accumulator } of filled) mergeAccumulators(merged, accumulator)
    return filled.length > 0 ? finalizeAccumulator(merged, aggregation) : null
  }
  return { measure, buckets, invalidDateCount, totalOf }
}
