/*
 * Writes a single figure by its style. Percentages are settled first, then short forms, plain
 * numbers and money. The caller says whether a percentage is a fraction; nothing is judged from
 * the value here.
 */
import type { ValueFormat } from '@/shared/insights/valueFormat'
import { writeNumber } from '@/shared/typedValues'
import { chosenDecimals, getNumberFormat, moneyOf, writeShort } from './numberFormats'

const SHORT_FROM = 10_000

/** A figure of a scorecard or a calendar, in the user's locale. `compact` is for where room is short. */
export const writeAmount = (
  value: number,
  format: ValueFormat,
  { isFraction, compact }: { isFraction: boolean; compact: boolean },
): string => {
  const { style } = format
  const decimals = chosenDecimals(format)
  if (style === 'percent') return `${writeNumber((isFraction ? value * 100 : value).toFixed(decimals ?? 1))}%`

  const money = moneyOf(format)
  const write = (minimumFractionDigits: number, maximumFractionDigits: number) =>
    getNumberFormat({ ...money, minimumFractionDigits, maximumFractionDigits }).format(value)
  if (style === 'compact' || (compact && Math.abs(value) >= SHORT_FROM)) return writeShort(value, money)
  // Only the number style pads with zeros: with 2 decimals chosen, 5 reads 5.00, otherwise 5.
  if (!money) return write(style === 'number' ? (decimals ?? 0) : 0, decimals ?? 2)
  // Cents are dropped from 1,000 up or where room is short: $12.50, but $1,235 for 1,234.5.
  const cents = decimals ?? (compact || Math.abs(value) >= 1000 ? 0 : 2)
  return write(cents, cents)
}
