import type { ColumnFormat, NumberFormat } from './columnFormat'
import type { ColumnShape } from './columnShape'

const POINT: NumberFormat = { type: 'number', decimal: '.' }
const PLAIN: NumberFormat = { ...POINT, isPlain: true }
const COMMA: NumberFormat = { type: 'number', decimal: ',' }
const TEXT: ColumnFormat = { type: 'text' }

const BLANK = '[ \u00a0\u2009\u202f]'

/** "-", "N/A", "k. A.", "NaN", "#DIV/0!": written where a column of numbers or days has none. */
export const NO_VALUE = String.raw`\p{Sc}?${BLANK}*[-–—]+${BLANK}*\p{Sc}?|\.{1,3}|…|[a-zA-Z](?:/|\. ?)[a-zA-Z]\.?|N[ACD]|[nN]a[nN]|NULL|[nN]ull|None|#[A-Z][A-Z/0]+[!?]?`

/** A zero in front belongs to a code. */
const WHOLE = String.raw`0|[1-9]\d*`
const groupedBy = (mark: string): string => String.raw`${WHOLE}|[1-9]\d{0,2}(?:${mark}\d{3})+`

interface Amount {
  whole: string
  fraction?: string
  /** What may stand between thousands. */
  mark: string
  formats: [NumberFormat, NumberFormat?]
  proof?: 'sure'
}

const POINT_MARK = `[,'’ \u00a0\u2009\u202f]`
const COMMA_MARK = `[.'’ \u00a0\u2009\u202f]`

const SPACED: Amount = { whole: groupedBy(BLANK), mark: BLANK, formats: [POINT] }
/** Three digits behind one point or comma may be thousandths or the end of thousands. */
const UNCLEAR: Amount = {
  whole: String.raw`${WHOLE}|[1-9]\d{0,2}[.,]\d{3}`,
  mark: '[.,]',
  formats: [POINT, COMMA],
}
const WITH_POINT: Amount = {
  whole: groupedBy(POINT_MARK),
  fraction: String.raw`(?:\.\d*)?`,
  mark: POINT_MARK,
  formats: [POINT],
  proof: 'sure',
}
const DECIMALS: Amount = { ...WITH_POINT, whole: WHOLE, formats: [PLAIN] }
const INDIAN: Amount = { ...WITH_POINT, whole: String.raw`0|[1-9]\d{0,2}|[1-9]\d?(?:,\d\d)*,\d{3}` }
const WITH_COMMA: Amount = {
  whole: groupedBy(COMMA_MARK),
  fraction: String.raw`(?:,\d+)?`,
  mark: COMMA_MARK,
  formats: [COMMA],
  proof: 'sure',
}

/** "3E08" is a code. */
const exponentBehind = (decimal: string): string =>
  String.raw`\d(?:${decimal}\d+)?[eE][-+]\d{1,3}|\d${decimal}\d+[eE]\d{1,3}`

const plain = ({ whole, fraction = '', formats, proof }: Amount, ...more: string[]): ColumnShape => ({
  pattern: `-?(?:${[`(?:${whole})${fraction}`, ...more].join('|')})`,
  formats,
  proof,
})

const text = (pattern: string): ColumnShape => ({ pattern, formats: [TEXT] })
const likely = (pattern: string, format: NumberFormat): ColumnShape => ({
  pattern,
  formats: [format],
  proof: 'likely',
})

export const WHOLE_NUMBERS: ColumnShape = { pattern: `-?(?:${WHOLE})`, formats: [PLAIN] }

/** Names made of digits come before the numbers that they look like. */
export const PLAIN_NUMBERS: ColumnShape[] = [
  WHOLE_NUMBERS,
  // Articles, phones and IP addresses have always as many groups.
  text(String.raw`\d{1,3}(?:\.\d{3}){2}|\d{3}(?:${BLANK}\d{3}){2}`),
  text(String.raw`\d{1,3}(?:\.\d{3}){3}`),
  // Months: 10.2024
  text(String.raw`(?:0?[1-9]|1[0-2])\.(?:19|20)\d\d|(?:19|20)\d\d\.(?:0[1-9]|1[0-2])`),
  // Times: 7.30. With other minutes, they and chapters such as 2.1 are known by the commas in other columns.
  likely(String.raw`\d{1,2}\.00`, PLAIN),
  text(String.raw`(?:[01]?\d|2[0-3])\.(?:00|15|30|45)`),
  likely(String.raw`(?:[01]?\d|2[0-3])\.[0-5]\d`, PLAIN),
  likely(String.raw`\d{1,2}(?:\.\d?[1-9]|\.\d)?`, PLAIN),
  { pattern: String.raw`\d{1,2}\.\d\d`, formats: [PLAIN], proof: 'sure' },
  // Versions: 3.9 and 3.10
  text(String.raw`\d{1,2}\.(?:\d|[1-9]\d)`),
  // Lists: 101,102
  text(String.raw`[1-9]\d\d(?:,[1-9]\d\d)*`),
  plain(SPACED),
  // Programs write points everywhere, so beside decimal commas "49.328" alone may be a latitude.
  { pattern: String.raw`-?[1-9]\d{0,2}\.\d{3}`, formats: [PLAIN, TEXT] },
  // Programs write all decimals or drop final zeros: beside "800", "1.234" may be a fraction, "1.200" is none.
  plain({ ...UNCLEAR, whole: String.raw`${WHOLE}|[1-9]\d{0,2}[.,]\d\d[1-9]` }),
  { pattern: String.raw`-?(?:${WHOLE}|[1-9]\d{0,2}\.\d{3})`, formats: [COMMA, POINT], proof: 'semicolon' },
  plain(UNCLEAR),
  ...[DECIMALS, WITH_POINT].map((amount) => plain(amount, String.raw`\.\d+`, exponentBehind(String.raw`\.`))),
  likely(String.raw`[1-9]\d*(?:,[1-9]\d*)?`, COMMA),
  // Lists: 7,12,103
  text(String.raw`[1-9]\d*(?:,[1-9]\d*)*`),
  plain(INDIAN),
  plain(WITH_COMMA, String.raw`,\d+`, exponentBehind(',')),
]

const CODES = 'EUR|USD|GBP|CHF|JPY|CNY|INR|BRL|CAD|AUD|NZD|SEK|NOK|DKK|PLN|CZK|HUF|RON|RUB|TRY|ZAR|MXN'
const LOCAL = String.raw`Kč|zł|kr\.?|Ft|lei|лв\.?|руб\.?|S?Fr\.|Rs\.?|TL|(?:R|US|A|C)\$`
export const CURRENCY = String.raw`${CODES}|${LOCAL}|\p{Sc}`
/** "R 250.00" is an amount, "R250" a code. */
const UNIT_RE = new RegExp(String.raw`${CURRENCY}|R(?= ?\d[\d ,]*[.,]\d\d$)|%`, 'u')

/** "49,-" is a price, too. With one currency or percent sign, signs that aren't a plain minus, and brackets for what is owed. */
const dress = ({ whole, fraction = '', mark, formats, proof }: Amount, unit: string): ColumnShape => {
  const sign = `${BLANK}*(?:${unit})?${BLANK}*`
  // A long number behind a plus is a phone's.
  const short = String.raw`(?:0|[1-9]\d{0,2}(?:${mark}?\d{3})?)${fraction}`
  return {
    pattern: String.raw`\(?[-−–]?${sign}[-−–(]?${BLANK}*(?:${whole})(?:${fraction}|[.,][-–]{1,2})${BLANK}*[-−–)]?${sign}\)?|\+${sign}${short}${sign}`,
    formats: formats.map((format) => ({ ...format, isDressed: true })) as ColumnShape['formats'],
    proof,
  }
}

/** Prices have the same number of decimals, so beside "850 €" the mark in "1.250 €" stands between thousands. */
const PRICES: Amount[] = [
  { ...UNCLEAR, whole: String.raw`[1-9]\d{0,2}[.,]\d{3}` },
  { whole: groupedBy(String.raw`\.`), mark: String.raw`\.`, formats: [COMMA], proof: 'sure' },
]

export const shapesOfAmounts = (texts: string[]): ColumnShape[] => {
  const unit = texts.map((text) => UNIT_RE.exec(text)?.[0]).find(Boolean) ?? ''
  const escaped = unit.replace(/[.$]/g, String.raw`\$&`)
  const unclear = unit && unit !== '%' ? PRICES : [UNCLEAR]
  return [SPACED, ...unclear, WITH_POINT, INDIAN, WITH_COMMA].map((amount) => dress(amount, escaped))
}
