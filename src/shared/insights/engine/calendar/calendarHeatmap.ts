import { groupBy } from '@/shared/groupBy'
import type { Aggregation } from '@/shared/insights/aggregation'
import type { CalendarRangeMode } from '@/shared/insights/calendarConfig'
import type { NumberScale } from '@/shared/insights/numbers/numberScale'
import type { ValueFormat } from '@/shared/insights/valueFormat'
import { type CalendarDayParts, isoMonthOf } from './calendarDays'
import type { CalendarLevelBound } from './intensityLevels'

/** A day of a grid. The slots that only fill out its first and last week have none. */
export interface CalendarCell extends CalendarDayParts {
  weekCol: number
  /** 0 is the week's first day. */
  dayRow: number
  value: number | null
  recordCount: number
  /** 1 to 4 by its magnitude among the days of its sign; 0 without a value, or at zero. */
  level: number
  isNegative: boolean
  /** The tooltip fields, each with the first value that the day's rows have for it. */
  tooltipContext: [field: string, text: string][]
}

export interface CalendarMonthLabel {
  label: string
  year: number
  isoMonth: string
  colIndex: number
}

export interface CalendarGrid {
  key: string
  label: string
  weekCount: number
  /** In the order of their days. */
  cells: CalendarCell[]
  monthLabels: CalendarMonthLabel[]
  yearTotal: number | null
  activeDays: number
}

export interface CalendarStreak {
  days: number
  startDate: string
  endDate: string
}

export interface CalendarSummary {
  total: number | null
  activeDays: number
  totalDays: number
  /** Over the active days. */
  dailyAverage: number | null
  /** Over all days. */
  calendarDailyAverage: number | null
  peakDay: { date: string; value: number } | null
  longestStreak: CalendarStreak | null
  currentStreak: CalendarStreak | null
}

export interface CalendarHeatmapResult {
  /** Empty when there is none. */
  dateField: string
  measureLabel: string
  /** Null: the rows are counted. */
  measureField: string | null
  aggregation: Aggregation
  measureFormat?: ValueFormat
  numberScale: NumberScale
  /** Newest first, like the grids. */
  availableYears: number[]
  resolvedRangeMode: CalendarRangeMode
  /** The year shown in the mode `year`. */
  resolvedYear: number | null
  grids: CalendarGrid[]
  /** The measure over the rows of each month shown, by `YYYY-MM`. */
  monthTotals: ReadonlyMap<string, number | null>
  hasNegativeValues: boolean
  /** Of the positive days. */
  levelBounds: CalendarLevelBound[]
  summary: CalendarSummary
  invalidDateCount: number
}

export const isActiveDay = (cell: CalendarCell): cell is CalendarCell & { value: number } => cell.level > 0

/** By `YYYY-MM`, in the order of the cells. */
export const splitByMonth = (cells: CalendarCell[]): Map<string, CalendarCell[]> =>
  groupBy(cells, ({ date }) => isoMonthOf(date))
