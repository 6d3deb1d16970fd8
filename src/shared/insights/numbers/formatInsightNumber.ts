import type { ValueFormat } from '@/shared/insights/valueFormat'
import { fitNumberScale, type NumberScale } from './numberScale'

export interface NumberTextOptions {
  /** The short form for axes and labels. */
  compactAxis?: boolean
  /** Of the axis that the number belongs to. Absent: the number is judged alone. */
  scale?: NumberScale
}

const MISSING = '—'
const DEFAULT_CURRENCY = 'USD'
const MAX_DECIMALS = 20

interface Digits {
  min: number
  max: number
}

const formats = new Map<string, Intl.NumberFormat>()

const createFormat = ({ min, max }: Digits, notation: 'standard' | 'compact', currency?: string) =>
  new Intl.NumberFormat(undefined, {
    notation,
    minimumFractionDigits: min,
    maximumFractionDigits: max,
    signDisplay: 'negative',
    ...(currency && { style: 'currency', currency }),
  })

/** Making a format costs a hundred times its use, so each is made once. */
const getFormat = (digits: Digits, notation: 'standard' | 'compact', currency = ''): Intl.NumberFormat => {
  const key = `${digits.min} ${digits.max} ${notation} ${currency}`
  let format = formats.get(key)
  if (!format) {
    try {
      format = createFormat(digits, notation, currency)
    } catch {
      // A stored currency code may be none.
      format = createFormat(digits, notation, DEFAULT_CURRENCY)
    }
    formats.set(key, format)
  }
  return format
}

/** Two decimals, and more where a small number has its first digits later. */
const naturalDecimals = (value: number): number =>
  Number.isInteger(value)
    ? 0
    : Math.min(MAX_DECIMALS, Math.max(2, 1 - Math.floor(Math.log10(Math.abs(value)))))

const chosenDecimals = ({ decimals }: ValueFormat): number | undefined =>
  decimals === undefined ? undefined : Math.min(MAX_DECIMALS, Math.max(0, Math.round(decimals) || 0))

/** The text of a number in charts, cards and tables, in the user's locale. */
export const formatInsightNumber = (
  value: number | null | undefined,
  format: ValueFormat = {},
  { compactAxis = false, scale }: NumberTextOptions = {},
): string => {
  if (typeof value !== 'number' || !Number.isFinite(value)) return MISSING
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
