import { MONTH_SHORT_NAMES } from '@/shared/insights/engine/values/months'
import { parseUtcDate } from '@/shared/insights/engine/values/parseUtcDate'

/** How the texts of a column are to be read. */
export type ColumnFormat =
  { type: 'text' } | { type: 'boolean' } | { type: 'time' } | NumberFormat | DateFormat

export interface NumberFormat {
  type: 'number'
  decimal: '.' | ','
  /** Nothing but digits, a minus and a point, as engines write numbers. */
  isPlain?: boolean
  /** With a currency, a percent sign, brackets or another minus than "-7". */
  isDressed?: boolean
}

export interface DateFormat {
  type: 'date'
  /** Such as "%d/%m/%Y %H:%M". Absent if the texts are ISO days or moments. */
  layout?: string
  /** A day has none. */
  clock?: 'local' | 'zoned'
}

/** The first of these marks is the decimal one, the others stand between thousands. */
const NUMBER_MARKS = {
  '.': ['.', ',', "'", '’', ' ', '\u00a0', '\u2009', '\u202f'],
  ',': [',', '.', "'", '’', ' ', '\u00a0', '\u2009', '\u202f'],
}

/** These patterns mean the same to the database engine. */
export const DIGITS = String.raw`\d.*\d|\d`
export const MINUS = String.raw`^\D*[-−–(]|\d *[-−–]\D*$`

const DIGITS_RE = new RegExp(DIGITS)
const MINUS_RE = new RegExp(MINUS)

export const readNumber = (written: string, { decimal, isDressed }: NumberFormat): number | null => {
  const text = written.trim()
  const [mark, ...others] = NUMBER_MARKS[decimal]
  let digits = isDressed ? (DIGITS_RE.exec(text)?.[0] ?? '') : text
  for (const other of others) digits = digits.replaceAll(other, '')
  const number = digits === '' ? Number.NaN : Number(digits.replace(mark ?? '', '.'))
  if (!Number.isFinite(number)) return null
  return isDressed && MINUS_RE.test(text) ? -number : number
}

export const readYear = (digits: string): number => {
  const year = Number(digits)
  if (digits.length > 2) return year
  return year + (year < 40 ? 2000 : 1900)
}

export const readDay = (written: string, format: string): string | null => {
  const monthOf = (name: string) =>
    MONTH_SHORT_NAMES.findIndex((month) => month.toLowerCase() === name.toLowerCase()) + 1
  const text = written
    .replace(/[a-z]{3}/i, (name) => String(monthOf(name)))
    .replace(/^(\d{4})(\d\d)(\d\d)$/, '$1-$2-$3')
  const layout = format.replace('%b', '%m')
  const digits = text.match(/\d+/g) ?? []
  const places: string[] = layout.match(/%\w/g) ?? []
  const partOf = (name: string): number => Number(digits[places.indexOf(name)] ?? 0)
  const year = readYear(digits[places.findIndex((place) => /y/i.test(place))] ?? '')
  const hours = layout.includes('%p') ? (partOf('%I') % 12) + (/pm$/i.test(text) ? 12 : 0) : partOf('%H')
  const date = new Date(Date.UTC(year, partOf('%m') - 1, partOf('%d'), hours, partOf('%M'), partOf('%S')))
  // The platform takes the year 1, which stands for no date, for 1901.
  date.setUTCFullYear(year)
  // The calendar may have no such day.
  if (date.getUTCDate() !== partOf('%d') || date.getUTCMonth() !== partOf('%m') - 1) return null
  return layout.includes('%M') ? date.toISOString() : date.toISOString().slice(0, 10)
}

/** A text of a column with this format as a number, a truth value or an ISO day or moment. Null if it is none. */
export const readText = (written: string, format: ColumnFormat): string | number | boolean | null => {
  const text = written.trim()
  switch (format.type) {
    case 'number':
      return readNumber(text, format)
    case 'date':
      if (format.layout) return readDay(text, format.layout)
      return parseUtcDate(text) && text
    case 'boolean':
      return /^(true|false)$/i.test(text) ? text.toLowerCase() === 'true' : null
    default:
      return written
  }
}
