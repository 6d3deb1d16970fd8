/*
 * Condenses dated rows into the few labelled points of a small trend line. Each row's day leads to
 * the accumulator of its period, and the accumulators are finalized once all rows are in. Two maps
 * share those accumulators: one by period start, which gives the points, and one by day, which
 * spares repeated days the calendar work. All calendar arithmetic is in UTC.
 */
import type { RowValues } from '@/shared/data/cellValue'
import { getOrMake } from '@/shared/getOrMake'
import type { Aggregation } from '@/shared/insights/aggregation'
import type { DateBucket } from '@/shared/insights/dateBucket'
import {
  type AggregateAccumulator,
  createAccumulator,
  finalizeAccumulator,
} from '@/shared/insights/engine/rows/accumulator'
import { bucketValue, formatIsoDay } from '@/shared/insights/engine/values/bucketValue'
import { MS_PER_DAY } from '@/shared/insights/engine/values/parseUtcDate'
import { findLatestDay, readDays } from './rowDays'
import { createRowAdder } from './tableSummary'

export interface ScorecardSparklinePoint {
  label: string
  value: number
  /** A day of the point's period, as `YYYY-MM-DD`; absent when the points come from columns. */
  dateIso?: string
}

interface Period {
  /** The period's first day, which tells it from others and orders it. */
  start: number
  label: string
}

export const periodOf = (date: Date, granularity: DateBucket): Period => {
  const [year, month, day] = [date.getUTCFullYear(), date.getUTCMonth(), date.getUTCDate()]
  const shortYear = String(year).slice(-2)
  switch (granularity) {
    case 'year':
      return { start: Date.UTC(year, 0, 1), label: String(year) }
    case 'quarter': {
      // Months count from 0: August is 7, so the quarter index is 2, the label says Q3 and the
      // start is month 6, July.
      const quarter = Math.floor(month / 3)
      return { start: Date.UTC(year, quarter * 3, 1), label: `Q${quarter + 1} ${shortYear}` }
    }
    case 'month':
    case 'iso_month':
      return { start: Date.UTC(year, month, 1), label: `${bucketValue(date, 'month')} ${shortYear}` }
    case 'week': {
      // The shift makes Monday 0 and Sunday 6. For a Sunday on the 1st the day becomes -5, which
      // `Date.UTC` carries back into the previous month.
      const monday = Date.UTC(year, month, day - ((date.getUTCDay() + 6) % 7))
      return { start: monday, label: bucketValue(new Date(monday), 'day') }
    }
    default:
      return { start: Date.UTC(year, month, day), label: bucketValue(date, 'day') }
  }
}

/** The latest periods of dated rows, oldest first; none when there are fewer than two to draw a line through. */
export const buildSparklineFromDateRows = (
  rows: RowValues[],
  dateField: string | undefined,
  valueField: string | undefined,
  aggregation: Aggregation | undefined,
  granularity: DateBucket = 'month',
  maxPoints = 12,
): ScorecardSparklinePoint[] => {
  if (!dateField || !valueField) return []
  const addRow = createRowAdder(rows, valueField)
  const periods = new Map<number, Period & { dateIso: string; accumulator: AggregateAccumulator }>()
  // By the day's number: a small integer is found much faster than a time.
  const accumulators = new Map<number, AggregateAccumulator>()
  // Runs only for the first row of each distinct day. `dateIso` therefore holds the day that
  // opened the period, which need not be its first.
  const joinPeriod = (day: number): AggregateAccumulator => {
    const date = new Date(day)
    const period = periodOf(date, granularity)
    const { accumulator } = getOrMake(periods, period.start, () => ({
      ...period,
      dateIso: formatIsoDay(date),
      accumulator: createAccumulator(aggregation === 'COUNT_DISTINCT'),
    }))
    accumulators.set(day / MS_PER_DAY, accumulator)
    return accumulator
  }
  const days = readDays(rows, dateField)
  rows.forEach((row, index) => {
    const day = days[index] ?? Number.NaN
    if (Number.isNaN(day)) return
    addRow(accumulators.get(day / MS_PER_DAY) ?? joinPeriod(day), row)
  })
  // Without a latest day, the comparison with NaN is false for every period and no points remain.
  const latest = findLatestDay(rows, dateField) ?? Number.NaN
  const points = [...periods.values()]
    .filter(({ start }) => start <= latest)
    .sort((a, b) => a.start - b.start)
    .flatMap(({ label, dateIso, accumulator }) => {
      // Periods without a usable value are left out, not drawn as zero, and do not count towards
      // the two required.
      const value = finalizeAccumulator(accumulator, aggregation)
      return value !== null && Number.isFinite(value) ? [{ label, value, dateIso }] : []
    })
  // With 15 points and a maximum of 12, the first 3 go. Unclamped, 10 points would give
  // `slice(-2)` and lose all but two.
  return points.length < 2 ? [] : points.slice(Math.max(0, points.length - maxPoints))
}
