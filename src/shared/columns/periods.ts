import { once } from '@/shared/once'

/** A period's place among those of its kind: "Q2 2024", "Mar", "Wk 7", "Tuesday". */
export interface Period {
  kind: 'year' | 'quarter' | 'half' | 'month' | 'week' | 'day' | 'weekday'
  /** Periods that carry their year come in the order of time. */
  rank: number
}

const LANGUAGES = ['en', 'de', 'fr', 'es']
const MONDAY = Date.UTC(2024, 0, 1)
const DAY_MS = 86_400_000

/** The names that the platform knows, as in "January", "Jan", "janvier". The first meaning of a name counts. */
const readNames = (part: 'month' | 'weekday', days: number[]): Map<string, number> => {
  const names = new Map<string, number>()
  for (const language of LANGUAGES) {
    for (const style of ['long', 'short'] as const) {
      const format = new Intl.DateTimeFormat(language, { [part]: style, timeZone: 'UTC' })
      days.forEach((day, index) => {
        const name = format
          .format(MONDAY + day * DAY_MS)
          .toLowerCase()
          .replace('.', '')
        if (!names.has(name)) names.set(name, index + 1)
      })
    }
  }
  return names
}

const getMonths = once(() =>
  readNames(
    'month',
    Array.from({ length: 12 }, (_, month) => month * 30.5 + 1),
  ),
)
const getWeekdays = once(() => readNames('weekday', [0, 1, 2, 3, 4, 5, 6]))

const YEAR_RE = /^(\d{4})\b(?!$)[\s/-]*|(?:\b|(?<=[a-z]))[\s/-]*(\d{4})$/i
const SEASON_RE = /^(?:fy|sy|gj|y)? ?(\d{4})(?:\/(?:\d{2}){1,2})?$/i
const NUMBERED: [Period['kind'], RegExp][] = [
  ['quarter', /^(?:q|qtr|quarter|quartal) ?([1-4])$/i],
  ['quarter', /^([1-4])\. quartal$/i],
  ['week', /^(?:w|wk|week|kw) ?(\d{1,2})$/i],
]
/** Without a year, "T1" may be a tank and "H2" a hall. */
const NUMBERED_WITH_YEAR: [Period['kind'], RegExp][] = [
  ...NUMBERED,
  ['quarter', /^t([1-4])$/i],
  ['half', /^[hs]([12])$/i],
]

const readMonth = (text: string): Period | null => {
  const [, name = '', day] = /^(\p{L}+)\.?(?:\s+(\d{1,2}))?$/u.exec(text) ?? []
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
  const text = label.trim()
  if (text.length > LONGEST) return null
  const season = SEASON_RE.exec(text)
  if (season) return { kind: 'year', rank: Number(season[1]) }
  const found = YEAR_RE.exec(text)
  const year = Number(found?.[1] ?? found?.[2] ?? 0)
  const rest = found ? text.replace(found[0], '') : text
  for (const [kind, pattern] of found ? NUMBERED_WITH_YEAR : NUMBERED) {
    const number = pattern.exec(rest)?.[1]
    if (number) return { kind, rank: year * 10_000 + Number(number) }
  }
  const named = readMonth(rest)
  return named && { ...named, rank: year * 10_000 + named.rank }
}
