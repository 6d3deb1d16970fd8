import { isDecimalText } from '@/shared/isDecimalText'
import { numberSigns } from '@/shared/numberSigns'

/** Spaces and minus signs that look alike count as the same. */
const even = (text: string): string => text.replace(/\s/g, ' ').replace('\u2212', '-').replace('\u200E', '')

/** The plain form of a number that is written as the grid shows it, such as "1,234.50". Nothing for any other text. */
export const readShownNumber = (text: string, locale?: string): string | undefined => {
  const { group, decimal } = numberSigns(locale)
  const plain = even(text).replaceAll(even(group), '').replace(even(decimal), '.')
  if (!isDecimalText(plain)) return undefined
  const decimals = Math.min(100, plain.split('.')[1]?.length ?? 0)
  const digits = { minimumFractionDigits: decimals, maximumFractionDigits: decimals }
  return even(new Intl.NumberFormat(locale, digits).format(plain)) === even(text) ? plain : undefined
}
