import type { RowValues } from '@/shared/data/cellValue'
import { MS_PER_DAY } from '@/shared/insights/engine/values/parseUtcDate'
import type { ScorecardAnchorMode, ScorecardPeriodPreset } from '@/shared/insights/scorecard/scorecardPeriod'
import { type DateWindow, findLatestDay, rowsWithin, toDay } from './rowDays'

/** That day of the month, or the month's last one when it is shorter. */
const dayInMonth = (year: number, month: number, day: number): number =>
  Math.min(Date.UTC(year, month, day), Date.UTC(year, month + 1, 0))

interface Periods {
  start: number
  prior: DateWindow
}

const monthToDate = (anchor: number): Periods => {
  const date = new Date(anchor)
  const [year, month] = [date.getUTCFullYear(), date.getUTCMonth()]
  return {
    start: Date.UTC(year, month, 1),
    prior: { startMs: Date.UTC(year, month - 1, 1), endMs: dayInMonth(year, month - 1, date.getUTCDate()) },
  }
}

const quarterToDate = (anchor: number): Periods => {
  const date = new Date(anchor)
  const [year, firstMonth] = [date.getUTCFullYear(), Math.floor(date.getUTCMonth() / 3) * 3]
  const start = Date.UTC(year, firstMonth, 1)
  const startMs = Date.UTC(year, firstMonth - 3, 1)
  return { start, prior: { startMs, endMs: Math.min(startMs + anchor - start, start - MS_PER_DAY) } }
}

const yearToDate = (anchor: number): Periods => {
  const date = new Date(anchor)
  const lastYear = date.getUTCFullYear() - 1
  return {
    start: Date.UTC(lastYear + 1, 0, 1),
    prior: {
      startMs: Date.UTC(lastYear, 0, 1),
      endMs: dayInMonth(lastYear, date.getUTCMonth(), date.getUTCDate()),
    },
  }
}

const trailingYear = (anchor: number): Periods => {
  const next = new Date(anchor + MS_PER_DAY)
  const yearsBack = (years: number) =>
    dayInMonth(next.getUTCFullYear() - years, next.getUTCMonth(), next.getUTCDate())
  const start = yearsBack(1)
  return { start, prior: { startMs: yearsBack(2), endMs: start - MS_PER_DAY } }
}

const rolling =
  (days: number) =>
  (anchor: number): Periods => {
    const start = anchor - (days - 1) * MS_PER_DAY
    return { start, prior: { startMs: start - days * MS_PER_DAY, endMs: start - MS_PER_DAY } }
  }

const PERIODS: Record<Exclude<ScorecardPeriodPreset, 'all_time'>, (anchor: number) => Periods> = {
  mtd: monthToDate,
  qtd: quarterToDate,
  ytd: yearToDate,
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
  if (anchor === null) return null
  // A stored preset may be one that this version doesn't know.
  if (!Object.hasOwn(PERIODS, preset)) return NEVER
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
