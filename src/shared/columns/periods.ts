import { once } from '@/shared/once'
import { readYear } from './columnFormat'

/** A period's place among those of its kind: "Q2 2024", "Mar", "Wk 7", "Tuesday". */
export interface Period {
  kind: 'year' | 'quarter' | 'half' | 'month' | 'week' | 'day' | 'weekday'
  /** Periods that carry their year come in the order of time. */
  rank: number
}

const LANGUAGES = ['en', 'de', 'fr', 'es']
const MONDAY = Date.UTC(2024, 0, 1)
const DAY_MS = 86_400_000

/**
 * The names that the platform knows, as in "January", "Jan", "janvier". The first meaning of a name counts. From one name
 * to the next it is `step` days.
 */
const readNames = (part: 'month' | 'weekday', count: number, step: number): Map<string, number> => {
  const names = new Map<string, number>()
  for (const language of LANGUAGES) {
    for (const style of ['long', 'short'] as const) {
      const format = new Intl.DateTimeFormat(language, { [part]: style, timeZone: 'UTC' })
      for (let index = 0; index < count; index++) {
        const written = format.format(MONDAY + index * step * DAY_MS)
        const name = written.toLowerCase().replace('.', '')
        if (!names.has(name)) names.set(name, index + 1)
      }
    }
  }
  return names
}

/** German spreadsheets shorten "März" to "Mrz", which the platform doesn't. */
const getMonths = once(() => readNames('month', 12, 31).set('mrz', 3))
const getWeekdays = once(() => readNames('weekday', 7, 1))

/** "2024 Q1", "2024M07", "March 2024", "Jan-24", "3Q24", "Q3 24". Without a mark or a quarter, the 24 may be a day. */
const YEAR_RE =
  /^(\d{4})(?!\d|$)[\s/-]*(?:m(?=\d\d$))?|(?:\b|(?<=[a-z]))[\s./-]*(\d{4})$|(?:\s?['’-]|(?<=^[1-4]q) ?|(?<=^q[1-4])[ /])(\d\d)$/i
/** "Q3 FY24", "FY2024 Q3" */
const FISCAL_YEAR_RE = /(?<!\p{L})(?:fy|sy|gj) ?(\d\d(?:\d\d)?)(?!\d)/iu
/** "2024", "2024/25", "FY24" */
const SEASON_RE = /^(?:fy|sy|gj|y)? ?(\d{4})(?:[/–-](?:\d\d)?(\d\d))?$|^(?:fy|sy|gj) ?(\d\d)$/i
const NUMBERED: [Period['kind'], RegExp][] = [
  ['quarter', /^(?:q|qtr|quarter|quartal) ?([1-4])$/i],
  ['quarter', /^([1-4])(?:q|\. quartal)$/i],
  ['week', /^(?:w|wk|week|kw) ?(\d{1,2})$/i],
]
/** Without a whole year, "T1" may be a tank and "H2" a hall. */
const NUMBERED_WITH_YEAR: [Period['kind'], RegExp][] = [
  ...NUMBERED,
  ['quarter', /^t([1-4])$/i],
  ['half', /^[hs]([12])$/i],
  ['month', /^(0?[1-9]|1[0-2])$/],
]

const readMonth = (text: string): Period | null => {
  const [, dayBefore, name = '', day = dayBefore] =
    /^(?:(\d{1,2})[-. ]+)?(\p{L}+)\.?(?:\s+(\d{1,2}))?$/u.exec(text) ?? []
  const month = getMonths().get(name.toLowerCase())
  if (month === undefined) {
    const weekday = day === undefined ? getWeekdays().get(name.toLowerCase()) : undefined
    return weekday === undefined ? null : { kind: 'weekday', rank: weekday }
  }
  if (day === undefined) return { kind: 'month', rank: month }
  return Number(day) >= 1 && Number(day) <= 31 ? { kind: 'day', rank: month * 100 + Number(day) } : null
}

const LONGEST = 20

export const readPeriod = (label: string): Period | null => {
  const written = label.trim()
  if (written.length > LONGEST) return null
  const [season, first = '', second, short = first] = SEASON_RE.exec(written) ?? []
  if (season && (!second || Number(second) === (Number(first) + 1) % 100))
    return { kind: 'year', rank: readYear(short) }
  const text = written.replace(FISCAL_YEAR_RE, (_, year: string) => ` ${readYear(year)} `).trim()
  const found = YEAR_RE.exec(text)
  const year = found ? readYear(found[1] ?? found[2] ?? found[3] ?? '') : 0
  const rest = found ? text.replace(found[0], '') : text
  for (const [kind, pattern] of found && !found[3] ? NUMBERED_WITH_YEAR : NUMBERED) {
    const number = pattern.exec(rest)?.[1]
    if (number) return { kind, rank: year * 10_000 + Number(number) }
  }
  const named = readMonth(rest)
  return named && { ...named, rank: year * 10_000 + named.rank }
}

const WRITTEN_DAY_RE = /^(\d\d?)\/(\d\d?)\/(\d\d(?:\d\d)?)$/

/** For days that stay texts, such as those of 1948 in "6/25/48": one number above 12 tells which of them is the day. */
const createDayReader = (labels: readonly string[]): typeof readPeriod | undefined => {
  const days = labels.map((label) => WRITTEN_DAY_RE.exec(label)).filter((day) => day !== null)
  const isAnyDay = (place: 1 | 2) => days.some((day) => Number(day[place]) > 12)
  const isDayFirst = isAnyDay(1)
  if (isDayFirst === isAnyDay(2)) return undefined
  return (label) => {
    const [, first, second, year] = WRITTEN_DAY_RE.exec(label) ?? []
    if (!year) return null
    const [month, day] = isDayFirst ? [second, first] : [first, second]
    return { kind: 'day', rank: readYear(year) * 10_000 + Number(month) * 100 + Number(day) }
  }
}

const DAY_OR_YEAR_RE = /^(\p{L}+\.?) (\d\d)$/u

/**
 * `readPeriod` for labels that belong together: only they tell whether "Jan 23" is a day or the month of a year. Months
 * follow one another, days like that hardly do.
 */
export const createPeriodReader = (labels: readonly string[]): typeof readPeriod => {
  if (!labels.some((label) => DAY_OR_YEAR_RE.test(label))) return createDayReader(labels) ?? readPeriod
  const readYears = (label: string) => readPeriod(label.replace(DAY_OR_YEAR_RE, '$1-$2'))
  const periods = labels.map(readYears).filter((period) => period !== null)
  const months = new Set(periods.map(({ rank }) => Math.floor(rank / 10_000) * 12 + (rank % 10_000)))
  const span = Math.max(...months) - Math.min(...months) + 1
  return periods.every(({ kind }) => kind === 'month') && months.size * 2 > span ? readYears : readPeriod
}
