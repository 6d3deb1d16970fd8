import { clamp } from '@/shared/clamp'
import { getOrMake } from '@/shared/getOrMake'
import type { ValueFormat } from '@/shared/insights/valueFormat'

export const MISSING_NUMBER = '—'
const DEFAULT_CURRENCY = 'USD'
export const MAX_DECIMALS = 20

const formats = new Map<string, Intl.NumberFormat>()

/** Making a format costs a hundred times its use, so each is made once. Without a locale, in the user's. */
export const getNumberFormat = (options: Intl.NumberFormatOptions, locale?: string): Intl.NumberFormat => {
  const { style, currency, notation, minimumFractionDigits: min, maximumFractionDigits: max } = options
  const key = `${locale} ${style} ${currency} ${notation} ${min} ${max}`
  return getOrMake(formats, key, () => {
    const signed = { ...options, signDisplay: 'negative' } as const
    try {
      return new Intl.NumberFormat(locale, signed)
    } catch {
      // A stored currency code may be invalid.
      return new Intl.NumberFormat(locale, { ...signed, currency: DEFAULT_CURRENCY })
    }
  })
}

/** "187.4K", or the whole number as it is written elsewhere, where the language has no short word for thousands. */
export const writeShort = (value: number, options?: Intl.NumberFormatOptions, locale?: string): string => {
  const whole = { ...options, minimumFractionDigits: 0, maximumFractionDigits: 0 }
  const short = getNumberFormat({ ...whole, notation: 'compact', maximumFractionDigits: 1 }, locale)
  const isShort = Math.abs(value) < 1000 || short.formatToParts(value).some(({ type }) => type === 'compact')
  return (isShort ? short : getNumberFormat(whole, locale)).format(value)
}

/** The options for amounts of money; undefined for other numbers. */
export const moneyOf = ({ style, currencyCode }: ValueFormat): Intl.NumberFormatOptions | undefined =>
  style === 'currency' ? { style, currency: currencyCode || DEFAULT_CURRENCY } : undefined

/** The decimals that the user asked for, as far as they can be written. */
export const chosenDecimals = ({ decimals }: ValueFormat): number | undefined =>
  decimals === undefined ? undefined : clamp(Math.round(decimals) || 0, 0, MAX_DECIMALS)
