import type { ValueFormat } from '@/shared/insights/valueFormat'
import {
  chosenDecimals,
  DEFAULT_CURRENCY,
  getNumberFormat,
  MAX_DECIMALS,
  MISSING_NUMBER,
} from './numberFormats'
import { fitNumberScale, type NumberScale } from './numberScale'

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

const getFormat = ({ min, max }: Digits, notation: 'standard' | 'compact', currency?: string) =>
  getNumberFormat({
    notation,
    minimumFractionDigits: min,
    maximumFractionDigits: max,
    ...(currency && { style: 'currency', currency }),
  })

/** Two decimals, and more where a small number has its first digits later. */
const naturalDecimals = (value: number): number =>
  Number.isInteger(value)
    ? 0
    : Math.min(MAX_DECIMALS, Math.max(2, 1 - Math.floor(Math.log10(Math.abs(value)))))

/** The text of a number in charts, cards and tables, in the user's locale. */
export const formatInsightNumber = (
  value: number | null | undefined,
  format: ValueFormat = {},
  { compactAxis = false, scale }: NumberTextOptions = {},
): string => {
  if (typeof value !== 'number' || !Number.isFinite(value)) return MISSING_NUMBER
  const { style = 'auto' } = format
  const { isFraction, isShort } =
    scale ?? fitNumberScale({ min: Math.min(0, value), max: Math.max(0, value) })
  const decimals = chosenDecimals(format)

  if (style === 'percent') {
    const digits = { min: compactAxis ? 0 : (decimals ?? 1), max: decimals ?? 1 }
    return `${getFormat(digits, 'standard').format(isFraction ? value * 100 : value)}%`
  }

  const magnitude = Math.abs(value)
  const currency = style === 'currency' ? format.currencyCode || DEFAULT_CURRENCY : undefined
  if (magnitude >= 1000 && (style === 'compact' || (compactAxis && isShort))) {
    return getFormat({ min: 0, max: 1 }, 'compact', currency).format(value)
  }
  if (currency) {
    const isWhole = magnitude >= 1000 || (compactAxis && Number.isInteger(value))
    const cents = decimals ?? (isWhole ? 0 : 2)
    return getFormat({ min: cents, max: cents }, 'standard', currency).format(value)
  }
  const max = decimals ?? (compactAxis && magnitude >= 1000 ? 0 : naturalDecimals(value))
  const min = style === 'number' && !compactAxis ? (decimals ?? 0) : 0
  return getFormat({ min, max }, 'standard').format(value)
}
