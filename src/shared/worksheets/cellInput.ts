import { evenSigns, localForms } from '@/shared/localForms'
import { readTypedDay, readTypedNumber, writeNumber } from '@/shared/typedValues'
import type { NumberFormat } from './cellFormat'
import {
  booleanScalar,
  type CellScalar,
  type DateScalar,
  EMPTY,
  numberScalar,
  textScalar,
} from './cellScalar'
import { parseDateString } from './dates'

export interface ParsedCellInput {
  scalar: CellScalar
  /** What the typed form implies, for a cell that has no number format yet. */
  inferredFormat?: NumberFormat
}

export const isFormulaText = (text: string): boolean => text.trimStart().startsWith('=')

/** "+49 17…" is a phone, "1." a place in a list, dollars begin with a digit, and no money is a percentage. */
const IS_NO_NUMBER = /^\+|^- +\d|[.,]$|\$ ?[-.] ?\d|[\p{Sc}(].*%$/u

/** Who writes dollars takes another currency's sign for a part of a text. */
const isForeign = (text: string): boolean =>
  localForms().dayOrder === 'mdy' && /[^-\d ().,$%e+]/i.test(evenSigns(text))

const parseNumber = (typed: string): ParsedCellInput | undefined => {
  const text = typed.replace('US$', '$')
  if (IS_NO_NUMBER.test(text) || isForeign(text)) return undefined
  const isPercent = text.endsWith('%')
  const written = isPercent ? text.slice(0, -1).trimEnd() : text
  const digits = readTypedNumber(written) ?? ''
  // Dividing by 100 would add noise: 5.1% is 0.051, not 0.050999999999999997.
  const amount = Number(isPercent ? `${digits}e-2` : digits)
  if (!digits || !Number.isFinite(amount)) return undefined
  const scalar = numberScalar(amount)
  if (isPercent) return { scalar, inferredFormat: 'percent' }
  if (/(?<![A-Z])\$/.test(text)) return { scalar, inferredFormat: 'currency' }
  const isPlain = [digits, writeNumber(digits)].includes(evenSigns(text))
  return isPlain ? { scalar } : { scalar, inferredFormat: 'number' }
}

/** A day as the window writes it, or an ISO one, whose time is dropped. */
const parseDay = (text: string): DateScalar | undefined =>
  parseDateString(/^\d{4}-/.test(text) ? text : (readTypedDay(text) ?? ''))

/** What a typed text means, unless it is a formula. */
export const parseRawInputToScalar = (input: string): ParsedCellInput => {
  if (input === '') return { scalar: EMPTY }
  if (input.startsWith("'")) return { scalar: textScalar(input.slice(1)), inferredFormat: 'text' }
  const text = input.trim()
  if (/^(true|false)$/i.test(text)) return { scalar: booleanScalar(text.toUpperCase() === 'TRUE') }
  const date = parseDay(text)
  if (date) return { scalar: date, inferredFormat: 'date_short' }
  return parseNumber(text) ?? { scalar: textScalar(input) }
}
