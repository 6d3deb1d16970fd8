import {
  chosenDecimals,
  DEFAULT_CURRENCY,
  getNumberFormat,
  MISSING_NUMBER,
} from '@/shared/insights/numbers/numberFormats'
import { writeNumber } from '@/shared/typedValues'
import type { CalendarHeatmapResult } from './calendarHeatmap'

const SHORT_FROM = 10_000

/** A value of the calendar's measure, in the user's locale. */
export const formatCalendarNumber = (
  value: number | null,
  { measureFormat: format = {}, numberScale }: Pick<CalendarHeatmapResult, 'measureFormat' | 'numberScale'>,
  compact = false,
): string => {
  if (value === null || !Number.isFinite(value)) return MISSING_NUMBER
  const { style = 'auto' } = format
  const decimals = chosenDecimals(format)
  const { isFraction = numberScale.isFraction } = format
  if (style === 'percent') return `${writeNumber((isFraction ? value * 100 : value).toFixed(decimals ?? 1))}%`

  const money = style === 'currency' && { style, currency: format.currencyCode || DEFAULT_CURRENCY }
  const write = (min: number, max: number, notation?: 'compact') =>
    getNumberFormat({ ...money, notation, minimumFractionDigits: min, maximumFractionDigits: max }).format(
      value,
    )
  if (style === 'compact' || (compact && Math.abs(value) >= SHORT_FROM)) return write(0, 1, 'compact')
  if (!money) return write(style === 'number' ? (decimals ?? 0) : 0, decimals ?? 2)
  const cents = decimals ?? (compact || Math.abs(value) >= 1000 ? 0 : 2)
  return write(cents, cents)
}
