import { CURRENCY } from '@/shared/columns/numberShapes'
import { isDecimalText } from '@/shared/isDecimalText'
import { evenSigns, localForms } from '@/shared/localForms'

const CURRENCY_RE = new RegExp(String.raw`^([-(]? ?)(?:${CURRENCY})|(?:${CURRENCY})( ?\)?)$`, 'u')

/** Spreadsheets write what is owed as "$ (500.00)", and nothing as "$ - ". */
const withoutCurrency = (text: string): string => {
  const amount = text.replace(CURRENCY_RE, '$1$2').trim()
  if (amount === '-' && amount !== text) return '0'
  return amount.replace(/^\((.*)\)$/, '-$1').replace(/^- +/, '-')
}

interface NumberForm {
  /** The window's language unless given. */
  locale?: string
  /** "1.234,50 €" is a number, too, and "(40)" is -40. */
  currency?: boolean
}

/**
 * The plain digits of a number as a person writes it: "1234.50" for "1.234,50" in a German window. Plain digits with
 * a point are read everywhere.
 */
export const readTypedNumber = (
  text: string,
  { locale, currency }: NumberForm = {},
): `${number}` | undefined => {
  const { grouped, decimal } = localForms(locale)
  const even = evenSigns(text).trim()
  const written = currency ? withoutCurrency(even) : even
  const [whole = '', ...decimals] = written.split(decimal)
  const digits = grouped.test(whole) ? whole.replace(/[^\d+-]/g, '') : whole
  return [[digits, ...decimals].join('.'), written].find(isDecimalText)
}

/** "1234,5" for 1234.5, as a person would type it. An American "$1,234.5" gets the window's signs, too. */
export const writeNumber = (value: number | string, locale?: string): string => {
  const { group, decimal } = localForms(locale)
  return `${value}`.replace(/[.,]/g, (sign) => (sign === '.' ? decimal : group))
}

const DAY_RE = /^(\d{1,4})([./-]) ?(\d{1,2})\2 ?(\d{1,4})\.?$/

const readDayIn = (order: string, text: string): string | undefined => {
  const [, first = '', mark, second = '', third = ''] = DAY_RE.exec(text) ?? []
  // Who writes points or hyphens begins with the day.
  if (order === 'mdy' && mark !== '/') return undefined
  const partOf = (name: string) => [first, second, third][order.indexOf(name)] ?? ''
  const iso = [partOf('y'), partOf('m').padStart(2, '0'), partOf('d').padStart(2, '0')].join('-')
  const date = new Date(`${iso}T00:00Z`)
  return !Number.isNaN(date.getTime()) && date.toISOString().startsWith(iso) ? iso : undefined
}

/** The ISO day of a text that is one, or that has the language's own order and a year of four digits. */
export const readTypedDay = (text: string, locale?: string): string | undefined => {
  const day = text.trim()
  return readDayIn(/^\d{4}-\d\d-\d\d$/.test(day) ? 'ymd' : localForms(locale).dayOrder, day)
}

const TIME = String.raw`\d\d?:\d\d(?::\d\d(?:\.\d+)?)?(?: ?(?:Z|[-+]\d\d(?::?\d\d)?))?`
const MOMENT_RE = new RegExp(`^(.+?)([T ] *${TIME})?$`)

/** For a place that holds days, perhaps with a time: there a year in front leaves no doubt. */
export const readTypedMoment = (text: string, locale?: string): string | undefined => {
  const [, day = '', time = ''] = MOMENT_RE.exec(text.trim()) ?? []
  const iso = readDayIn(/^\d{4}/.test(day) ? 'ymd' : localForms(locale).dayOrder, day)
  return iso && iso + time
}

/** "31.12.2024" for 2024-12-31. */
export const writeDay = (iso: string, locale?: string): string =>
  new Intl.DateTimeFormat(locale, {
    year: 'numeric',
    month: '2-digit',
    day: '2-digit',
    timeZone: 'UTC',
    calendar: 'gregory',
  }).format(new Date(`${iso}T00:00Z`))

type Kind = 'number' | 'day'

const DIGITS_RE = { number: /^[-+]?\d[\d.,' ]*$/, day: /^\d\d?([./-]) ?\d\d?\1/ }

/** A number or day in a form that isn't the language's. A database would take it for another one, or for a text. */
export const isMistyped = (text: string, kind: Kind): boolean =>
  DIGITS_RE[kind].test(withoutCurrency(evenSigns(text).trim())) &&
  (kind === 'day' ? readTypedMoment(text) : readTypedNumber(text, { currency: true })) === undefined

export const explainMistyped = (text: string, kind: Kind): string =>
  `Write a ${kind} like ${kind === 'day' ? writeDay('2024-12-31') : (1234.5).toLocaleString()}, not "${text}".`
