import { getOrMake } from '@/shared/getOrMake'
import { type ColumnFormat, type DateFormat, readText } from './columnFormat'
import type { ColumnShape } from './columnShape'
import { COMPACT_DAYS, ISO_DAYS, shapesOfDays } from './dayShapes'
import { NO_VALUE, PLAIN_NUMBERS, shapesOfAmounts } from './numberShapes'

const PLAIN_SHAPES: ColumnShape[] = [
  { pattern: '[Tt]rue|TRUE|[Ff]alse|FALSE', formats: [{ type: 'boolean' }] },
  COMPACT_DAYS,
  ...PLAIN_NUMBERS,
  ...ISO_DAYS,
]

const NOTHING: ColumnShape = { pattern: '', formats: [{ type: 'text' }] }

const expressions = new Map<string, RegExp>()

const ISO_DAY_LENGTH = 10

const matcherOf = (pattern: string): RegExp =>
  getOrMake(expressions, pattern, () => new RegExp(`^(?:${pattern})$`, 'u'))

/** Moments share their days, and the pattern has checked the clock. */
const listDays = (texts: string[], { layout, clock }: DateFormat): Set<string> =>
  new Set(layout || clock === 'zoned' ? texts : texts.map((text) => text.slice(0, ISO_DAY_LENGTH)))

/** Over two years or all twelve months. A few days may lie anywhere. */
const areMonthly = (days: string[]): boolean => {
  const countOf = (start: number, end: number) => new Set(days.map((day) => day.slice(start, end))).size
  const months = countOf(5, 7)
  return months === 12 || (months > 1 && countOf(0, 4) > 1 && countOf(0, 7) > 3)
}

const fits = (texts: string[], { pattern, formats: [format], isMonthly }: ColumnShape): boolean => {
  const matcher = matcherOf(pattern)
  if (!texts.every((text) => matcher.test(text))) return false
  if (format.type !== 'date') return true
  // The calendar has no 30 February.
  const days = [...listDays(texts, format)].map((text) => readText(text, format))
  return days.every((day) => day !== null) && (!isMonthly || areMonthly(days.map(String)))
}

/** Days of the month vary more than years, so "24/01/13" and "24/01/14" may begin with the year. */
const mayBeginWithYear = (texts: string[], { formats: [format], isMonthly }: ColumnShape): boolean => {
  if (isMonthly || format.type !== 'date' || !/^%d\W+%m\W+%y/.test(format.layout ?? '')) return false
  const countOf = (place: number) => new Set(texts.map((text) => text.match(/\d+/g)?.[place])).size
  return countOf(2) > countOf(0)
}

/** Longer texts are no numbers or days, and would take too long to search. */
const LONGEST_VALUE = 60

const findCommonShape = (texts: readonly string[]): ColumnShape | undefined => {
  const noValue = matcherOf(NO_VALUE)
  const trimmed = texts.map((text) => text.trim())
  if (trimmed.some(({ length }) => length > LONGEST_VALUE)) return undefined
  const filled = trimmed.filter((text) => text !== '' && !noValue.test(text))
  const find = (shapes: ColumnShape[]) => shapes.find((shape) => fits(filled, shape))
  if (filled.length === 0) return NOTHING
  const shape = find(PLAIN_SHAPES) ?? find(shapesOfAmounts(filled)) ?? find(shapesOfDays(filled[0]))
  return shape && mayBeginWithYear(filled, shape) ? undefined : shape
}

/** Most columns of texts are known by these. */
const FIRST_TEXTS = 100

/** The first shape that all texts have which aren't empty. Undefined if they are nothing but texts. */
export const findShape = (texts: readonly string[]): ColumnShape | undefined => {
  const first = findCommonShape(texts.slice(0, FIRST_TEXTS))
  return first && texts.length > FIRST_TEXTS ? findCommonShape(texts) : first
}

/** What is written differently from country to country; of two that are only likely, the first one holds. */
const HABITS = [
  [',', '.'],
  ['%d', '%m'],
]

const habitOf = (format?: ColumnFormat): string | undefined => {
  if (format?.type === 'number') return format.decimal
  return format?.type === 'date' ? format.layout?.slice(0, 2) : undefined
}

/**
 * How to read the columns of one table. What one column proves holds for those that could mean two things, and what
 * stays open is a text. In a table with commas between its columns, "16,9" may be a list.
 */
export const decideFormats = (
  shapes: readonly (ColumnShape | undefined)[],
  separator = ',',
): ColumnFormat[] => {
  const findHabits = (wanted: ColumnShape['proof']) =>
    new Set(shapes.filter((shape) => shape?.proof === wanted).map((shape) => habitOf(shape?.formats[0])))
  const sure = findHabits('sure')
  const likely = findHabits('likely')
  if (separator === ',') likely.delete(',')
  if (separator === ';') for (const habit of findHabits('semicolon')) likely.add(habit)
  const habits = HABITS.map((rivals) => {
    const proven = rivals.filter((habit) => sure.has(habit))
    if (proven.length === 0) return rivals.find((habit) => likely.has(habit))
    return proven.length === 1 ? proven[0] : undefined
  }).filter((habit) => habit !== undefined)

  return shapes.map((shape): ColumnFormat => {
    const text: ColumnFormat = { type: 'text' }
    if (!shape) return text
    const { formats, proof } = shape
    if (proof === 'sure' || (!proof && !formats[1])) return formats[0]
    return formats.find((format) => habits.includes(habitOf(format) ?? '')) ?? text
  })
}

/** How to read the texts of a table's columns, by all of them. */
export const judgeColumns = (columns: readonly (readonly string[])[], separator?: string): ColumnFormat[] =>
  decideFormats(columns.map(findShape), separator)
