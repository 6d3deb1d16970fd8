import { type Prng, weighBy } from './prng'

const MS_PER_DAY = 86_400_000

/** The days of the sample companies' history, in whole months. Days are UTC days, written as YYYY-MM-DD. */
export const FIRST_DAY = '2024-01-01'
export const LAST_DAY = '2026-11-30'
/** The last twelve months begin here. */
export const LAST_YEAR_START = '2025-12-01'

export const addDaysIso = (day: string, deltaDays: number): string =>
  new Date(Date.parse(day) + deltaDays * MS_PER_DAY).toISOString().slice(0, 10)

export const daysBetween = (start: string, end: string): number =>
  (Date.parse(end) - Date.parse(start)) / MS_PER_DAY

/** Both ends are included. */
export const generateDailyDates = (start = FIRST_DAY, end = LAST_DAY): string[] =>
  Array.from({ length: daysBetween(start, end) + 1 }, (_, index) => addDaysIso(start, index))

export const PACK_DAILY_DATES: readonly string[] = generateDailyDates()

/** So many days of the last twelve months, evenly spaced, so that no month of a trend is empty. */
export const spreadOverLastYear = (count: number): string[] =>
  Array.from({ length: count }, (_, index) => addDaysIso(LAST_YEAR_START, Math.floor((index * 365) / count)))

/** "2026-Q3" */
export const isoQuarter = (day: string): string =>
  `${day.slice(0, 4)}-Q${Math.ceil(Number(day.slice(5, 7)) / 3)}`

interface Seasons {
  /** Sunday first. */
  weekdayWeights?: readonly number[]
  /** January first. */
  monthlyWeights?: readonly number[]
  /** How much more the last day weighs than the first. */
  growthBias?: number
  /** Multipliers by day. */
  peakDates?: Record<string, number>
}

const WORKING_WEEK = [0.65, 1.05, 1.15, 1.15, 1.15, 1.1, 0.75]

/** No weekday or month is ever quite empty. */
const weightAt = (weights: readonly number[], index: number) => Math.max(0.05, weights[index] ?? 1)

/** Draws days as a business has them: by weekday and season, growing, with a few peaks. */
export const createSeasonalDateSampler = (
  days: readonly string[],
  { weekdayWeights = WORKING_WEEK, monthlyWeights = [], growthBias = 0.35, peakDates = {} }: Seasons = {},
): ((rng: Prng) => string) => {
  const weighted = weighBy(days, (day, index) => {
    const date = new Date(day)
    const season = weightAt(weekdayWeights, date.getUTCDay()) * weightAt(monthlyWeights, date.getUTCMonth())
    return season * (1 + (growthBias * index) / Math.max(1, days.length - 1)) * (peakDates[day] ?? 1)
  })
  return (rng) => rng.pickWeighted(weighted)
}

/** Draws from the whole history. */
export const createDaySampler = (seasons: Seasons) => createSeasonalDateSampler(PACK_DAILY_DATES, seasons)
