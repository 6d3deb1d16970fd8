import { readDateText } from '@/shared/data/dateText'
import { type NormalizedCell, normalizeCellForDuckDb } from './normalizeCellForDuckDb'
import { isInt64, isWholeString, parseBigIntString, parseDoubleString, readDecimal } from './numberTexts'

type PlainType = 'BIGINT' | 'DOUBLE' | 'BOOLEAN' | 'DATE' | 'TIMESTAMP' | 'VARCHAR'
export type DuckDbColumnType = PlainType | 'HUGEINT' | 'DECIMAL(22,2)' | `DECIMAL(${26 | 38},6)`

const DECLARED_TYPES: readonly [RegExp, PlainType][] = [
  [/\b(?:BOOL|BOOLEAN|BIT)\b/i, 'BOOLEAN'],
  [/\b(?:DOUBLE|FLOAT|REAL|DECIMAL|NUMERIC|MONEY|SMALLMONEY|NUMBER)\b/i, 'DOUBLE'],
  [/\b(?:BIGINT|INT|INTEGER|SMALLINT|TINYINT|MEDIUMINT|SERIAL|BIGSERIAL|INT2|INT4|INT8)\b/i, 'BIGINT'],
  [/\bDATE\b/i, 'DATE'],
  [/\b(?:(?:SMALL)?DATETIME\w*|TIMESTAMP\w*)\b/i, 'TIMESTAMP'],
]

export const mapSourceTypeToDuckDbType = (declaredType = ''): PlainType =>
  DECLARED_TYPES.find(([pattern]) => pattern.test(declaredType))?.[1] ?? 'VARCHAR'

/** What a value asks of its column. `long`: a whole number that a DOUBLE would round, so that two keys became one. */
type Need = PlainType | 'long'

/** There is no 30 February, but a date object makes a day in March of it. */
const isInCalendar = (day: string, time: string): boolean => {
  const date = new Date(`${day}T${time}Z`)
  return !Number.isNaN(date.getTime()) && date.toISOString().startsWith(day)
}

const findNeedOfDate = (text: string): Need => {
  const date = readDateText(text)
  if (!date || !isInCalendar(date.day, date.time)) return 'VARCHAR'
  return text.trim() === date.day ? 'DATE' : 'TIMESTAMP'
}

/** A text counts as a number or a date only if the column was declared as one. */
const findNeedOfText = (text: string, declared: PlainType | undefined): Need => {
  if (declared === 'DATE' || declared === 'TIMESTAMP') return findNeedOfDate(text)
  const number = declared === 'BIGINT' || declared === 'DOUBLE' ? parseDoubleString(text) : null
  if (number === null) return 'VARCHAR'
  if (!isWholeString(text)) return 'DOUBLE'
  if (!Number.isSafeInteger(number)) return parseBigIntString(text) === null ? 'VARCHAR' : 'long'
  return declared === 'BIGINT' ? 'BIGINT' : 'DOUBLE'
}

const findNeed = (value: Exclude<NormalizedCell, null>, declared: PlainType | undefined): Need => {
  switch (typeof value) {
    case 'boolean':
      return 'BOOLEAN'
    case 'bigint':
      if (Number.isSafeInteger(Number(value))) return 'BIGINT'
      return isInt64(value) ? 'long' : 'VARCHAR'
    case 'number':
      return Number.isSafeInteger(value) ? 'BIGINT' : 'DOUBLE'
    default:
      return findNeedOfText(value, declared)
  }
}

const DECLARED_DECIMAL = /\b(?:DECIMAL|NUMERIC|(?:SMALL)?MONEY|NUMBER)\b/i

/**
 * Where columns meet, as in a UNION or a CASE, the engine cuts decimals, unless it has digits to spare. With six
 * decimals it can still multiply four columns. Floats are never cut, but two totals of the same weights may differ.
 * Files and careless tables keep money in floats: it has few decimals, measurements have many.
 */
const MOST_DECIMALS = { declared: 6, floating: 4 }

/** The type that keeps each value exactly; none if one doesn't fit. */
const findDecimalType = (values: readonly unknown[], mostDecimals: number): DuckDbColumnType | undefined => {
  let [digits, decimals, isWhole] = [0, 0, true]
  for (const raw of values) {
    const value = normalizeCellForDuckDb(raw)
    if (value === null || value === '') continue
    const [whole, fraction = ''] = readDecimal(value)?.replace('-', '').split('.') ?? []
    if (whole === undefined) return undefined
    digits = Math.max(digits, whole.length)
    decimals = Math.max(decimals, /^\d*[1-9]/.exec(fraction)?.[0].length ?? 0)
    isWhole &&= fraction === ''
  }
  if (digits === 0 || decimals > mostDecimals || digits > (isWhole ? 38 : 32)) return undefined
  if (isWhole) return digits <= 18 ? 'BIGINT' : 'HUGEINT'
  if (digits > 20) return 'DECIMAL(38,6)'
  return decimals <= 2 ? 'DECIMAL(22,2)' : 'DECIMAL(26,6)'
}

/** The narrowest type that holds every value. A column without values takes its declared type. */
export const inferDuckDbType = (values: readonly unknown[], declaredType?: string): DuckDbColumnType => {
  const declared = declaredType?.trim() ? mapSourceTypeToDuckDbType(declaredType) : undefined
  const kind = DECLARED_DECIMAL.test(declaredType ?? '') ? 'declared' : 'floating'
  const decimal = declared === 'DOUBLE' ? findDecimalType(values, MOST_DECIMALS[kind]) : undefined
  if (decimal) return decimal
  const needs = new Set<Need>()
  for (const raw of values) {
    const value = normalizeCellForDuckDb(raw)
    if (value === null || value === '') continue
    needs.add(findNeed(value, declared))
    if (needs.has('VARCHAR')) return 'VARCHAR'
  }
  if (needs.size === 0) return declared ?? 'VARCHAR'
  if (needs.has('BOOLEAN')) return needs.size === 1 ? 'BOOLEAN' : 'VARCHAR'
  if (needs.has('DATE') || needs.has('TIMESTAMP')) {
    const areDates = [...needs].every((need) => need === 'DATE' || need === 'TIMESTAMP')
    if (!areDates) return 'VARCHAR'
    return needs.has('TIMESTAMP') ? 'TIMESTAMP' : 'DATE'
  }
  if (needs.has('long')) return needs.has('DOUBLE') ? 'VARCHAR' : 'BIGINT'
  return needs.has('DOUBLE') ? 'DOUBLE' : 'BIGINT'
}
