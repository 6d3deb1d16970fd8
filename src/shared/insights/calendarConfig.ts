export const VALID_CELL_SHAPES = ['rounded', 'circle'] as const
export const VALID_COLOR_RAMPS = ['emerald', 'theme', 'amber', 'heat'] as const
export const VALID_SCALE_METHODS = ['quantile', 'linear'] as const
export const VALID_WEEK_STARTS = ['sunday', 'monday'] as const
export const VALID_RANGE_MODES = ['rolling_12m', 'year', 'all_years'] as const

export type CalendarCellShape = (typeof VALID_CELL_SHAPES)[number]
export type CalendarColorRamp = (typeof VALID_COLOR_RAMPS)[number]
export type CalendarScaleMethod = (typeof VALID_SCALE_METHODS)[number]
export type CalendarWeekStart = (typeof VALID_WEEK_STARTS)[number]
export type CalendarRangeMode = (typeof VALID_RANGE_MODES)[number]

export interface CalendarConfig {
  cellShape: CalendarCellShape
  colorRamp: CalendarColorRamp
  scaleMethod: CalendarScaleMethod
  weekStart: CalendarWeekStart
  /** `rolling_12m` ends on the latest date in the data. */
  rangeMode: CalendarRangeMode
  /** For the range mode `year`. Absent: the latest year in the data. */
  selectedYear?: number
  showSummaryStats: boolean
  showMonthLabels: boolean
  showWeekdayLabels: boolean
  showLegend: boolean
}
