import type { NumberFormat } from './cellFormat'
import { booleanScalar, type CellScalar, EMPTY, numberScalar, textScalar } from './cellScalar'
import { parseDateString } from './dates'

export interface ParsedCellInput {
  scalar: CellScalar
  /** What the typed form implies, for a cell that has no number format yet. */
  inferredFormat?: NumberFormat
}

/** Commas only before groups of three: elsewhere "7,25" means a fraction, which stays text. */
const DIGITS = String.raw`((?:\d+|\d{1,3}(?:,\d{3})+)(?:\.\d+)?)`

/** Each pattern captures a sign, then the digits. */
const NUMBER_FORMS: { pattern: RegExp; inferredFormat?: NumberFormat }[] = [
  { pattern: RegExp(String.raw`^(\()\s*\$\s*${DIGITS}\s*\)$`), inferredFormat: 'currency' },
  { pattern: RegExp(String.raw`^(-?)\s*\$\s*${DIGITS}$`), inferredFormat: 'currency' },
  { pattern: RegExp(String.raw`^(-?)${DIGITS}\s*%$`), inferredFormat: 'percent' },
  { pattern: /^(-?)((?:\d+(?:\.\d+)?|\.\d+)(?:e[+-]?\d+)?)$/i },
  { pattern: RegExp(`^(-?)${DIGITS}$`), inferredFormat: 'number' },
]

export const isFormulaText = (text: string): boolean => text.trimStart().startsWith('=')

const parseNumber = (text: string): ParsedCellInput | undefined => {
  for (const { pattern, inferredFormat } of NUMBER_FORMS) {
    const [, sign, digits] = pattern.exec(text) ?? []
    if (!digits) continue
    // Dividing by 100 would add noise: 5.1% is 0.051, not 0.050999999999999997.
    const amount = Number.parseFloat(digits.replaceAll(',', '') + (inferredFormat === 'percent' ? 'e-2' : ''))
    if (!Number.isFinite(amount)) continue
    const scalar = numberScalar(sign ? -amount : amount)
    return inferredFormat ? { scalar, inferredFormat } : { scalar }
  }
  return undefined
}

/** What a typed text means, unless it is a formula. */
export const parseRawInputToScalar = (input: string): ParsedCellInput => {
  if (input === '') return { scalar: EMPTY }
  if (input.startsWith("'")) return { scalar: textScalar(input.slice(1)), inferredFormat: 'text' }
  const text = input.trim()
  if (/^(true|false)$/i.test(text)) return { scalar: booleanScalar(text.toUpperCase() === 'TRUE') }
  const date = parseDateString(text)
  if (date) return { scalar: date, inferredFormat: 'date_short' }
  return parseNumber(text) ?? { scalar: textScalar(input) }
}
