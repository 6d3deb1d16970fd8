import type { ValueFormat } from '@/shared/insights/valueFormat'
import { writeNumber } from '@/shared/typedValues'
import { chosenDecimals, getNumberFormat, MISSING_NUMBER, moneyOf } from './numberFormats'

export interface ExportNumberOptions {
  compact?: boolean
  /** Whether a percent value of 0.5 is a half. Absent: the number is judged alone. */
  isFraction?: boolean
}

/** The text of a number in en-US, whatever the user's locale: for pictures and tables that leave the machine. */
export const formatExportNumber = (
  value: number | null | undefined,
  format: ValueFormat = {},
  { compact = false, isFraction }: ExportNumberOptions = {},
): string => {
  if (typeof value !== 'number' || !Number.isFinite(value)) return MISSING_NUMBER
  const { style = 'auto' } = format
  const decimals = chosenDecimals(format)
  const magnitude = Math.abs(value)
  const natural = Number.isInteger(value) ? 0 : 2
  // "No decimals" means whole dollars, not whole millions: $1.4M must not pass for $1M.
  const shortDecimals = decimals || 1
  const write = (max: number, options: Intl.NumberFormatOptions = {}, number = value) =>
    getNumberFormat({ maximumFractionDigits: max, ...options }, 'en-US').format(number)

  if (style === 'percent') {
    return write(
      decimals ?? 1,
      { style },
      (format.isFraction ?? isFraction ?? magnitude <= 1) ? value : value / 100,
    )
  }
  const money = moneyOf(format)
  if (money) {
    if (!compact && magnitude < 1_000_000) return write(decimals ?? natural, money)
    return magnitude < 1000
      ? write(decimals ?? 0, money)
      : write(shortDecimals, { ...money, notation: 'compact', minimumFractionDigits: 0 })
  }
  if (style === 'compact' || (compact && magnitude >= 1000))
    return write(shortDecimals, { notation: 'compact' })
  return style !== 'number' && magnitude >= 10_000_000
    ? write(2, { notation: 'compact' })
    : write(decimals ?? natural)
}

/** A number that is a percentage already, with one decimal: "12.3%", or signed "+12.3%". */
export const formatExportPercentage = (value: number | null | undefined, signed = false): string =>
  typeof value === 'number' && Number.isFinite(value)
    ? `${signed && value > 0 ? '+' : ''}${value.toFixed(1)}%`
    : MISSING_NUMBER

/** The same in the window's signs. */
export const formatPercentage = (value: number | null | undefined, signed?: boolean): string =>
  writeNumber(formatExportPercentage(value, signed))
