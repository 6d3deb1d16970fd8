/** Before or behind the number. */
const CURRENCY_SIGN_RE = /^([+-]?)\s*\p{Sc}\s*|\s*\p{Sc}$/u
/** Also as India groups them. Any other comma may be a decimal mark. */
const GROUPED_RE = /^[+-]?\d{1,3}(?:,\d{2,3})*,\d{3}(?:\.\d*)?$/
const LONGEST_AMOUNT = 50

const readAmount = (text: string): number => {
  const amount = text.trim().replace(CURRENCY_SIGN_RE, '$1')
  if (amount === '') return Number.NaN
  return Number(GROUPED_RE.test(amount) ? amount.replaceAll(',', '') : amount)
}

const readText = (text: string): number => {
  const value = Number(text)
  if (value === 0 && text.trim() === '') return Number.NaN
  return Number.isNaN(value) && text.length <= LONGEST_AMOUNT ? readAmount(text) : value
}

/** Reads "1,234.50" and "-$5". Null for whatever is no number or may be two, such as "5%", `true` and "7,25". */
export const toFiniteNumber = (value: unknown): number | null => {
  const number =
    typeof value === 'number'
      ? value
      : typeof value === 'string'
        ? readText(value)
        : typeof value === 'bigint'
          ? Number(value)
          : Number.NaN
  return Number.isFinite(number) ? number : null
}
