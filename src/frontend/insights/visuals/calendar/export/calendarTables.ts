/*
 * Builds the two tables of the calendar export, one by month and one by day, both from the same
 * cells in date order. The month table adds a totals row from the model's summary. In the day
 * table, Week is the column within the day's own grid, counted from 1, and IntensityLevel carries
 * a minus sign for negative days.
 */
import { DAY_OF_WEEK_FULL } from '@/frontend/insights/visuals/calendar/calendarTexts'
import { computedTable } from '@/shared/exports/computedTable'
import type { ExportSummaryTable, FlatExportDataset } from '@/shared/exports/insightExport'
import { isoMonthOf } from '@/shared/insights/engine/calendar/calendarDays'
import {
  type CalendarCell,
  type CalendarHeatmapResult,
  isActiveDay,
  splitByMonth,
} from '@/shared/insights/engine/calendar/calendarHeatmap'
import { formatCalendarNumber } from '@/shared/insights/engine/calendar/formatCalendarNumber'
import { MONTH_SHORT_NAMES } from '@/shared/insights/engine/values/months'
import { MISSING_NUMBER } from '@/shared/insights/numbers/numberFormats'

/**
 * The grids run from newest to oldest but their cells from oldest to newest, so only the grids are
 * turned round. toReversed makes a copy and leaves the model as it was.
 */
const oldestFirst = ({ grids }: CalendarHeatmapResult): CalendarCell[] =>
  grids.toReversed().flatMap(({ cells }) => cells)

/** A row for each month shown. */
export const buildCalendarSummaryTable = (
  model: CalendarHeatmapResult,
  title?: string,
): ExportSummaryTable => {
  const { measureLabel, aggregation, monthTotals, summary } = model
  const write = (value: number | null) => formatCalendarNumber(value, model)
  const writePeak = (peak?: { date: string; value: number } | null) =>
    peak ? `${peak.date} (${write(peak.value)})` : MISSING_NUMBER

  const rows = [...splitByMonth(oldestFirst(model))].map(([isoMonth, cells]) => {
    // A new array, so the sort for the peak below does not reorder the model's cells.
    const active = cells.filter(isActiveDay)
    const sum = active.reduce((all, { value }) => all + value, 0)
    const average = active.length > 0 ? sum / active.length : null
    // The month's own total is needed because daily values cannot always be added up: days of 20,
    // 20 and 5 have 2 distinct values, not 45. For AVG the mean of the active days is used, here
    // 15. No active days gives null.
    const figure = average === null || aggregation === 'AVG' ? average : (monthTotals.get(isoMonth) ?? null)
    const [year, month] = isoMonth.split('-')
    // The sort is stable, so of two equal peaks the earlier day is named.
    return [
      `${MONTH_SHORT_NAMES[Number(month) - 1]} ${year}`,
      active.length.toLocaleString(),
      write(figure),
      write(average),
      writePeak(active.sort((a, b) => b.value - a.value)[0]),
    ]
  })
  // The totals are read from the summary and not added up from the rows, for the same reason as
  // the monthly figure.
  return {
    title: title || `${measureLabel} — Monthly Calendar Summary`,
    headers: ['Month', 'Active Days', measureLabel, 'Daily Avg', 'Peak Day'],
    rows,
    totalsRow: [
      'Total / Summary',
      `${summary.activeDays.toLocaleString()} / ${summary.totalDays.toLocaleString()}`,
      write(summary.total),
      write(summary.dailyAverage),
      writePeak(summary.peakDay),
    ],
  }
}

/** A row for each day shown, those without data among them. */
export const buildCalendarFlatExportDataset = (model: CalendarHeatmapResult): FlatExportDataset =>
  computedTable(
    [
      { name: 'Date', dataType: 'date', nullable: false },
      { name: 'DayOfWeek', dataType: 'text', nullable: false },
      { name: 'Month', dataType: 'text', nullable: false },
      { name: 'Week', dataType: 'integer', nullable: false },
      { name: 'Value', dataType: 'number', nullable: true },
      { name: 'Records', dataType: 'integer', nullable: false },
      { name: 'IntensityLevel', dataType: 'integer', nullable: false },
    ],
    oldestFirst(model).map(({ date, dayOfWeek, weekCol, value, recordCount, level, isNegative }) => [
      date,
      DAY_OF_WEEK_FULL[dayOfWeek],
      isoMonthOf(date),
      weekCol + 1,
      value,
      recordCount,
      isNegative ? -level : level,
    ]),
  )
