import type { RowValues } from '@/shared/data/cellValue'
import { MS_PER_DAY } from '@/shared/insights/engine/values/parseUtcDate'
import type { ScorecardAnchorMode, ScorecardPeriodPreset } from '@/shared/insights/scorecard/scorecardPeriod'
import { type DateWindow, findLatestDay, rowsWithin, toDay } from './rowDays'

/** The same day some months earlier. A month that is whole is compared with a whole one. */
export const sameDayBefore = (day: number, months: number): number => {
  const date = new Date(day)
  const [year, month] = [date.getUTCFullYear(), date.getUTCMonth() - months]
  const last = Date.UTC(year, month + 1, 0)
  const isLast = new Date(day + MS_PER_DAY).getUTCDate() === 1
  return isLast ? last : Math.min(Date.UTC(year, month, date.getUTCDate()), last)
}

interface Periods {
  start: number
  prior: DateWindow
}

/** A year begins as a month does, and as the quarters do, after every third. */
const toDate =
  (months: 1 | 3 | 12) =>
  (anchor: number): Periods => {
    const date = new Date(anchor)
    const [year, month] = [date.getUTCFullYear(), date.getUTCMonth()]
    const first = month - (month % months)
    return {
      start: Date.UTC(year, first, 1),
      prior: { startMs: Date.UTC(year, first - months, 1), endMs: sameDayBefore(anchor, months) },
    }
  }

const trailingYear = (anchor: number): Periods => {
  const endMs = sameDayBefore(anchor, 12)
  return {
    start: endMs + MS_PER_DAY,
    prior: { startMs: sameDayBefore(anchor, 24) + MS_PER_DAY, endMs },
  }
}

const rolling =
  (days: number) =>
  (anchor: number): Periods => {
    const start = anchor - (days - 1) * MS_PER_DAY
    return { start, prior: { startMs: start - days * MS_PER_DAY, endMs: start - MS_PER_DAY } }
  }

const PERIODS: Record<Exclude<ScorecardPeriodPreset, 'all_time'>, (anchor: number) => Periods> = {
  mtd: toDate(1),
  qtd: toDate(3),
  ytd: toDate(12),
  yoy: trailingYear,
  rolling_30d: rolling(30),
  rolling_90d: rolling(90),
}

/** No row lies in it. */
const NEVER: DateWindow = { startMs: Number.NaN, endMs: Number.NaN }

/**
 * The days of a period that ends on the latest date in the rows or today (in UTC), or of the one before
 * it. Null stands for all time.
 */
export const resolveDateWindowBounds = (
  rows: RowValues[],
  dateField: string,
  preset: ScorecardPeriodPreset,
  anchorMode: ScorecardAnchorMode = 'latest_data',
  isPriorPeriod = false,
): DateWindow | null => {
  if (preset === 'all_time') return null
  const anchor = anchorMode === 'today' ? toDay(Date.now()) : findLatestDay(rows, dateField)
  // A stored preset may be one that this version doesn't know.
  if (anchor === null || !Object.hasOwn(PERIODS, preset)) return NEVER
  const { start, prior } = PERIODS[preset](anchor)
  return isPriorPeriod ? prior : { startMs: start, endMs: anchor }
}

/** The rows dated within the period: the very same list for all time. */
export const filterRowsByDateWindow = (
  rows: RowValues[],
  dateField: string,
  preset: ScorecardPeriodPreset,
  anchorMode?: ScorecardAnchorMode,
  isPriorPeriod?: boolean,
): RowValues[] => {
  const bounds = resolveDateWindowBounds(rows, dateField, preset, anchorMode, isPriorPeriod)
  return bounds ? rowsWithin(rows, dateField, bounds) : rows
}
