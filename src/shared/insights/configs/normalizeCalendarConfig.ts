/*
 * Turns an unknown stored value into complete calendar settings. Each member is checked by itself,
 * so one bad value costs only its own setting and not the others. The result is built from named
 * members, which leaves unknown ones behind.
 */
import {
  type CalendarConfig,
  VALID_CELL_SHAPES,
  VALID_COLOR_RAMPS,
  VALID_RANGE_MODES,
  VALID_SCALE_METHODS,
  VALID_WEEK_STARTS,
} from '@/shared/insights/calendarConfig'
import { booleanOr, isStored, oneOf, withoutAbsent } from '@/shared/storedValues'

/**
 * There is no `selectedYear` here, as its absence has a meaning of its own: the latest year in the
 * data.
 */
export const DEFAULT_CALENDAR_CONFIG: Readonly<CalendarConfig> = {
  cellShape: 'rounded',
  colorRamp: 'emerald',
  scaleMethod: 'quantile',
  weekStart: 'sunday',
  rangeMode: 'rolling_12m',
  showSummaryStats: true,
  showMonthLabels: true,
  showWeekdayLabels: true,
  showLegend: true,
}

/** Whatever was stored, as complete settings. */
export const normalizeCalendarConfig = (raw: unknown): CalendarConfig => {
  // An empty object sends every member below to its default.
  const stored = isStored<CalendarConfig>(raw) ? raw : {}
  const defaults = DEFAULT_CALENDAR_CONFIG
  // A refused year is undefined at first and is then removed, so the result has no such key.
  return withoutAbsent({
    cellShape: oneOf(VALID_CELL_SHAPES, stored.cellShape, defaults.cellShape),
    colorRamp: oneOf(VALID_COLOR_RAMPS, stored.colorRamp, defaults.colorRamp),
    scaleMethod: oneOf(VALID_SCALE_METHODS, stored.scaleMethod, defaults.scaleMethod),
    weekStart: oneOf(VALID_WEEK_STARTS, stored.weekStart, defaults.weekStart),
    rangeMode: oneOf(VALID_RANGE_MODES, stored.rangeMode, defaults.rangeMode),
    selectedYear: isYear(stored.selectedYear) ? stored.selectedYear : undefined,
    showSummaryStats: booleanOr(stored.showSummaryStats, defaults.showSummaryStats),
    showMonthLabels: booleanOr(stored.showMonthLabels, defaults.showMonthLabels),
    showWeekdayLabels: booleanOr(stored.showWeekdayLabels, defaults.showWeekdayLabels),
    showLegend: booleanOr(stored.showLegend, defaults.showLegend),
  })
}

/**
 * Both ends are included. `Number.isInteger` refuses fractions, NaN and infinity, and a text such
 * as "2024" is not converted.
 */
const isYear = (value: unknown): value is number =>
  typeof value === 'number' && Number.isInteger(value) && value >= 1900 && value <= 2200
