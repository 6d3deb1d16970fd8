import { isDecimalText } from '@/shared/isDecimalText'

/** Spaces and minus signs that look alike count as the same. */
const even = (text: string): string => text.replace(/\s/g, ' ').replace('\u2212', '-').replace('\u200E', '')

/** The plain form of a number that is written as the grid shows it, such as "1,234.50". Nothing for any other text. */
export const readShownNumber = (text: string, locale?: string): string | undefined => {
  const parts = new Intl.NumberFormat(locale).formatToParts(1234567.8)
  const signOf = (type: 'group' | 'decimal') => even(parts.find((part) => part.type === type)?.value ?? '')
  const plain = even(text).replaceAll(signOf('group'), '').replace(signOf('decimal'), '.')
  if (!isDecimalText(plain)) return undefined
  const decimals = Math.min(100, plain.split('.')[1]?.length ?? 0)
  const digits = { minimumFractionDigits: decimals, maximumFractionDigits: decimals }
  return even(new Intl.NumberFormat(locale, digits).format(plain)) === even(text) ? plain : undefined
}
