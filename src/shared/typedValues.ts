import { CURRENCY } from '@/shared/columns/numberShapes'
import { readPeriod } from '@/shared/columns/periods'
import { isDecimalText } from '@/shared/isDecimalText'
import { evenSigns, localForms } from '@/shared/localForms'

const CURRENCY_RE = new RegExp(String.raw`^([-(]? ?)(?:${CURRENCY})|(?:${CURRENCY})( ?\)?)$`, 'u')

/** Spreadsheets write what is owed as "$ (500.00)", and nothing as "$ - ". */
const withoutCurrency = (text: string): string => {
  const amount = text.replace(CURRENCY_RE, '$1$2').trim()
  if (amount === '-' && amount !== text) return '0'
  return amount.replace(/^\((.*)\)$/, '-$1').replace(/^- +/, '-')
}

/**
 * The plain digits of a number as a person writes it: "1234.50" for "1.234,50 €" in a German window, and "-40" for
 * "(40)". Plain digits with a point are read everywhere.
 */
export const readTypedNumber = (text: string, locale?: string): `${number}` | undefined => {
  const { grouped, decimal } = localForms(locale)
  const written = withoutCurrency(evenSigns(text).trim())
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
  // Who writes points begins with the day.
  if (order === 'mdy' && mark === '.') return undefined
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

/** "Apr 3, 2024", "3 de abril de 2024", "13-Mar-24" */
const readNamedDay = (text: string): string | undefined => {
  const { kind, rank } = readPeriod(text.replace(/,| de\b/g, '')) ?? {}
  return kind === 'day' ? readDayIn('ymd', `${rank}`.replace(/(\d\d)(\d\d)$/, '-$1-$2')) : undefined
}

const MOMENT_RE =
  /^(.+?)(?:,?([T ]) *(\d\d?)(:\d\d(?::\d\d(?:\.\d+)?)?)(?: ?([ap]m)|( ?(?:Z|[-+]\d\d(?::?\d\d)?)))?)?$/i

/** For a place that holds days, perhaps with a time: there a year in front or a month's name leaves no doubt. */
export const readTypedMoment = (text: string, locale?: string): string | undefined => {
  const [, day = '', gap, hour, minutes = '', half, zone = ''] = MOMENT_RE.exec(evenSigns(text).trim()) ?? []
  const order = /^\d{4}/.test(day) ? 'ymd' : localForms(locale).dayOrder
  const iso = readDayIn(order, day) ?? readNamedDay(day)
  if (!iso || !hour) return iso
  const hours = half ? (Number(hour) % 12) + (/p/i.test(half) ? 12 : 0) : hour
  return `${iso}${gap}${`${hours}`.padStart(2, '0')}${minutes}${zone}`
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

const LANGUAGES = ['en', 'en-IN', 'de', 'de-CH', 'fr']

const looksLike: Record<Kind, (text: string) => boolean> = {
  number: (text) =>
    LANGUAGES.some((locale) => readTypedNumber(text.replace(/\s*%$/, ''), locale) !== undefined),
  day: (text) => /^\s*\d\d?([./-])\s?\d\d?\1/.test(text),
}

/** "0.0.0000" for "5.12.2024": a year of two digits makes another form. */
const formOf = (text: string, kind: Kind): string =>
  text.trim().replace(/\d+/g, ({ length }) => (kind === 'day' && length > 2 ? '0000' : '0'))

/**
 * A number or day in a form that isn't the language's. A database would take it for another one, or for a text. Where
 * the column holds such texts already, it is one of them.
 */
export const isMistyped = (text: string, kind: Kind, column: readonly unknown[] = []): boolean =>
  (kind === 'day' ? readTypedMoment(text) : readTypedNumber(text)) === undefined &&
  looksLike[kind](text) &&
  !column.some((value) => typeof value === 'string' && formOf(value, kind) === formOf(text, kind))

export const explainMistyped = (text: string, kind: Kind): string =>
  `Write a ${kind} like ${kind === 'day' ? writeDay('2024-12-31') : (1234.5).toLocaleString()}, not "${text}".`
