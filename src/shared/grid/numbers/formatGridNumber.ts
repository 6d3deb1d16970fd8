import { isDecimalText } from '@/shared/isDecimalText'
import type { GridNumberOptions } from './gridNumberOptions'
import { type GridNumberStyle, gridNumberStyle } from './gridNumberStyle'
import { withoutNoise } from './withoutNoise'

const MAX_DECIMALS = 10
const SMALLEST_DECIMAL = 1e-10
/** A text with more digits would lose some of them when it is read as a number. */
const EXACT_DIGITS = 15

/** The digits behind the point once the exponent is applied, without zeros at the end. */
const countDecimals = (text: string): number => {
  const [mantissa = '', exponent = '0'] = text.toLowerCase().split('e')
  const fraction = mantissa.split('.')[1]?.replace(/0+$/, '') ?? ''
  return Math.min(MAX_DECIMALS, Math.max(0, fraction.length - Number(exponent)))
}

const countDecimalPlaces = (value: number): number =>
  Number.isFinite(value) && !Number.isInteger(value) ? countDecimals(String(value)) : 0

const formats = new Map<string, Intl.NumberFormat>()

/** Making a format costs a hundred times its use, so each is made once. */
const localeFormat = (decimals: number, style: GridNumberStyle = 'grouped'): Intl.NumberFormat => {
  const key = `${style} ${decimals}`
  const known = formats.get(key)
  if (known) return known
  const format = new Intl.NumberFormat(
    undefined,
    style === 'currency'
      ? { minimumFractionDigits: 2, maximumFractionDigits: Math.max(2, decimals), useGrouping: true }
      : { maximumFractionDigits: Math.max(3, decimals), useGrouping: true },
  )
  formats.set(key, format)
  return format
}

const formatFiniteNumber = (exact: number, style: GridNumberStyle): string => {
  const value = withoutNoise(exact)
  return style === 'raw' || (value !== 0 && Math.abs(value) < SMALLEST_DECIMAL)
    ? String(value)
    : localeFormat(countDecimalPlaces(value), style).format(value || 0)
}

const formatNumericText = (text: string, style: GridNumberStyle): string => {
  const trimmed = text.trim()
  // A code such as 00123 is no quantity.
  if (trimmed === '' || /^[+-]?0\d+$/.test(trimmed)) return text
  if (style === 'raw') return trimmed
  const value = Number(trimmed)
  if (!isDecimalText(trimmed) || !Number.isFinite(value)) return text

  const [digits = ''] = trimmed.replace(/^[+-]/, '').toLowerCase().split('e')
  const isExact = digits.replace('.', '').replace(/^0+/, '').length <= EXACT_DIGITS
  if (isExact || Math.abs(value) < SMALLEST_DECIMAL) return formatFiniteNumber(value, style)
  return /^\d+$/.test(digits)
    ? localeFormat(0).format(trimmed)
    : localeFormat(countDecimals(trimmed), style).format(trimmed)
}

/** The text of a number in a grid's cell, in the user's locale. */
export const formatGridNumber = (
  value: number | bigint | string,
  columnName: string,
  options: GridNumberOptions = {},
): string => {
  const style = gridNumberStyle(columnName, options)
  if (typeof value === 'string') return formatNumericText(value, style)
  if (typeof value === 'bigint') return style === 'raw' ? String(value) : localeFormat(0).format(value)
  return Number.isFinite(value) ? formatFiniteNumber(value, style) : String(value)
}
