/*
 * Writes a number by its style, with digits taken from the axis it belongs to or, without one,
 * from the number itself. Missing and non-finite values leave first, then percentages, short
 * forms, money and plain numbers are tried in that order. Decimals chosen in the format win over
 * derived ones, except in the short form.
 */
import type { ValueFormat } from '@/shared/insights/valueFormat'
import { chosenDecimals, getNumberFormat, MISSING_NUMBER, moneyOf, writeShort } from './numberFormats'
import { countDecimals, fitNumberScale, type NumberScale } from './numberScale'

export interface NumberTextOptions {
  /** The short form for axes and labels. */
  compactAxis?: boolean
  /** Of the axis that the number belongs to. Absent: the number is judged alone. */
  scale?: NumberScale
}

interface Digits {
  min: number
  max: number
}

const getFormat = ({ min, max }: Digits, money = {}) =>
  getNumberFormat({ ...money, minimumFractionDigits: min, maximumFractionDigits: max })

/** The text of a number in charts, cards and tables, in the user's locale. */
export const formatInsightNumber = (
  value: number | null | undefined,
  format: ValueFormat = {},
  { compactAxis = false, scale }: NumberTextOptions = {},
): string => {
  if (typeof value !== 'number' || !Number.isFinite(value)) return MISSING_NUMBER
  const { style = 'auto' } = format
  // A number judged alone gets an extent from zero to itself: 0.125 spans 0.125 and so needs 2
  // decimals.
  const { isShort, decimals, ...fitted } =
    scale ?? fitNumberScale({ min: Math.min(0, value), max: Math.max(0, value) })
  const { isFraction = fitted.isFraction } = format
  const chosen = chosenDecimals(format)

  if (style === 'percent') {
    // Multiplying by 100 moves the point two places, so a fraction needs two decimals fewer: a
    // scale with 5 leaves 3.
    const max = chosen ?? Math.max(1, isFraction ? decimals - 2 : decimals)
    const digits = { min: compactAxis ? 0 : (chosen ?? 1), max }
    return `${getFormat(digits).format(isFraction ? value * 100 : value)}%`
  }

  const magnitude = Math.abs(value)
  const money = moneyOf(format)
  if (magnitude >= 1000 && (style === 'compact' || (compactAxis && isShort))) {
    return writeShort(value, money)
  }
  if (money) {
    const isWhole = magnitude >= 1000 || (compactAxis && Number.isInteger(value))
    const min = chosen ?? (isWhole ? 0 : 2)
    // Small amounts may go beyond cents: 0.0012 needs 4 decimals and reads $0.0012.
    const max = chosen ?? (isWhole ? 0 : Math.max(2, decimals))
    return getFormat({ min, max }, money).format(value)
  }
  const usual = compactAxis && magnitude >= 1000 ? 0 : 2
  // The number's own size counts too, so that a tiny value on a coarse axis doesn't read as 0.
  const max = chosen ?? Math.max(usual, decimals, countDecimals(magnitude))
  const min = style === 'number' && !compactAxis ? (chosen ?? 0) : 0
  return getFormat({ min, max }).format(value)
}
