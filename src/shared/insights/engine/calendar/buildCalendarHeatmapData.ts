/*
 * Builds the calendar heatmap from filtered rows. `bucketByDay` gathers the rows, the range mode
 * turns the days found into windows, and each window is laid out as a grid of weeks. Intensity
 * levels are fitted to the days inside the windows before any cell is made, so all grids share one
 * scale. Windows and grids run from newest to oldest, while the summary and the month totals take
 * the days from oldest to newest.
 */
import type { RowValues } from '@/shared/data/cellValue'
import type { CalendarConfig, CalendarWeekStart } from '@/shared/insights/calendarConfig'
import { finalizeAccumulator } from '@/shared/insights/engine/rows/accumulator'
import { MONTH_SHORT_NAMES } from '@/shared/insights/engine/values/months'
import type { InsightEncoding } from '@/shared/insights/insightEncoding'
import { fitNumberScale, measureExtent } from '@/shared/insights/numbers/numberScale'
import { bucketByDay } from './bucketByDay'
import { dayOfWeekToRow, epochDayToParts, isoMonthOf, newYearOf } from './calendarDays'
import {
  type CalendarCell,
  type CalendarGrid,
  type CalendarHeatmapResult,
  type CalendarMonthLabel,
  isActiveDay,
  splitByMonth,
} from './calendarHeatmap'
import { buildPositiveClassifier } from './intensityLevels'
import { summarizeDays } from './summarizeDays'

interface CalendarInput {
  /** Filtered already. */
  rows: RowValues[]
  encoding: InsightEncoding
  config: Pick<CalendarConfig, 'rangeMode' | 'selectedYear' | 'weekStart' | 'scaleMethod'>
}

/** The days of one grid, both ends included. */
interface CalendarWindow {
  key: string
  label: string
  /**
   * Both ends count days since 1970.
   */
  startEpoch: number
  endEpoch: number
}

/**
 * Both ends belong to the window, so 364 days back makes 365 days: one that ends on 2024-01-05
 * begins on 2023-01-06.
 */
const rollingWindow = (endEpoch: number): CalendarWindow => ({
  key: 'rolling_12m',
  label: 'Last 12 Months',
  startEpoch: endEpoch - 364,
  endEpoch,
})

/**
 * Ending a day before the next New Year gives leap years their 366 days.
 */
const yearWindow = (year: number): CalendarWindow => ({
  key: String(year),
  label: String(year),
  startEpoch: newYearOf(year),
  endEpoch: newYearOf(year + 1) - 1,
})

/**
 * `leading` is the number of empty slots before the first day. A window that begins on a Friday,
 * with weeks from Sunday, has 5: its third day gets (5 + 2) / 7 = column 1 and row 0.
 */
const placeDays = ({ startEpoch, endEpoch }: CalendarWindow, weekStart: CalendarWeekStart) => {
  const leading = dayOfWeekToRow(epochDayToParts(startEpoch).dayOfWeek, weekStart)
  return Array.from({ length: endEpoch - startEpoch + 1 }, (_, index) => ({
    ...epochDayToParts(startEpoch + index),
    weekCol: Math.floor((leading + index) / 7),
    dayRow: (leading + index) % 7,
  }))
}

/** A label needs three columns. A first month of a few days gives way to the second. */
const labelMonths = (cells: CalendarCell[]): CalendarMonthLabel[] => {
  const starts = cells.filter(({ dayOfMonth }, index) => index === 0 || dayOfMonth === 1)
  // This can drop only a cut-off first month: after a grid that begins on the 1st, the next month
  // starts at least four columns on.
  if (starts[1] && starts[1].weekCol <= 1) starts.shift()
  const labels: CalendarMonthLabel[] = []
  for (const { date, year, month, weekCol } of starts) {
    const last = labels.at(-1)
    // The distance is taken from the last label kept, not from the last month.
    if (last && weekCol - last.colIndex < 3) continue
    labels.push({
      label: MONTH_SHORT_NAMES[month] ?? '',
      year,
      isoMonth: isoMonthOf(date),
      colIndex: weekCol,
    })
  }
  return labels
}

/** A measure for each day, in grids of weeks. No "today" enters it: ranges end where the data ends. */
export const buildCalendarHeatmapData = ({
  rows,
  encoding,
  config,
}: CalendarInput): CalendarHeatmapResult => {
  const { rangeMode, selectedYear, weekStart, scaleMethod } = config
  const { measure, buckets, invalidDateCount, totalOf } = bucketByDay(rows, encoding)
  // Newest first. `latestDay`, the order of `availableYears` and the fallback to the newest year
  // rest on this.
  const daysWithRows = [...buckets.keys()].sort((a, b) => b - a)
  const [latestDay] = daysWithRows
  const availableYears = [...new Set(daysWithRows.map((day) => epochDayToParts(day).year))]
  // A selected year without rows gives way to the newest year that has some.
  const resolvedYear =
    rangeMode === 'year'
      ? (availableYears.find((year) => year === selectedYear) ?? availableYears[0])
      : undefined
  // Without a readable day `availableYears` is empty, so every mode ends up with no windows and no
  // grids.
  const windows =
    rangeMode === 'rolling_12m' && latestDay !== undefined
      ? [rollingWindow(latestDay)]
      : (resolvedYear === undefined ? availableYears : [resolvedYear]).map(yearWindow)

  const valueOn = (day: number) => finalizeAccumulator(buckets.get(day)?.accumulator, measure.aggregation)
  // Days outside the windows don't affect the scale. A day whose value is null counts as 0 here,
  // which widens the extent at most and enters neither classifier.
  const values = daysWithRows
    .filter((day) => windows.some(({ startEpoch, endEpoch }) => day >= startEpoch && day <= endEpoch))
    .map((day) => valueOn(day) ?? 0)
    .filter(Number.isFinite)
  // Each sign is ranked by magnitude among its own days, so one large gain doesn't make all losses
  // look faint. Zero has sign 0 and belongs to neither.
  const classifierOf = (sign: number) =>
    buildPositiveClassifier(values.filter((value) => Math.sign(value) === sign).map(Math.abs), scaleMethod)
  const [positive, negative] = [classifierOf(1), classifierOf(-1)]
  // Null, zero and values that aren't finite get level 0.
  const levelOf = (value: number | null) =>
    value && Number.isFinite(value) ? (value > 0 ? positive : negative).classify(Math.abs(value)) : 0

  const grids = windows.map((window): CalendarGrid => {
    const cells = placeDays(window, weekStart).map((day): CalendarCell => {
      // Days without rows still get a cell, with no records and no tooltip texts.
      const { recordCount = 0, tooltipTexts = [] } = buckets.get(day.epochDay) ?? {}
      const value = valueOn(day.epochDay)
      const isNegative = value !== null && value < 0
      return {
        ...day,
        value,
        recordCount,
        level: levelOf(value),
        isNegative,
        tooltipContext: [...tooltipTexts],
      }
    })
    return {
      key: window.key,
      label: window.label,
      weekCount: (cells.at(-1)?.weekCol ?? 0) + 1,
      cells,
      monthLabels: labelMonths(cells),
      yearTotal: totalOf(cells),
      activeDays: cells.filter(isActiveDay).length,
    }
  })

  // The cells within a grid already ascend, so reversing the grids puts all days in order.
  // `toReversed` copies, which keeps `grids` itself newest first.
  const days = grids.toReversed().flatMap(({ cells }) => cells)
  // The current streak is judged from here: the last day with rows, or the end of the newest
  // window if that comes sooner. For 2023 with rows up to 2024 it is 2023-12-31.
  const anchorEpoch = Math.min(windows[0]?.endEpoch ?? 0, latestDay ?? 0)
  return {
    dateField: encoding.x?.field ?? '',
    ...measure,
    numberScale: fitNumberScale(measureExtent(values), measure.measureField ?? ''),
    availableYears,
    resolvedRangeMode: rangeMode,
    resolvedYear: resolvedYear ?? null,
    grids,
    monthTotals: new Map([...splitByMonth(days)].map(([month, cells]) => [month, totalOf(cells)])),
    hasNegativeValues: negative.bounds.length > 0,
    levelBounds: positive.bounds,
    summary: summarizeDays(days, totalOf(days), measure.aggregation, anchorEpoch),
    invalidDateCount,
  }
}
