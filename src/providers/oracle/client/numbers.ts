const MOST_EXACT_DIGITS = 15

const countDigits = (text: string): number => text.replace(/^-?[0.]*|\./g, '').length

/** Whether a number holds all that the text says. */
const isExact = (text: string): boolean =>
  text.includes('.') ? countDigits(text) <= MOST_EXACT_DIGITS : Number.isSafeInteger(Number(text))

/** A rounded key finds another row or none: what a number can't hold stays text. */
export const readNumber = (value: unknown): unknown => {
  if (typeof value !== 'string') return value
  // The client leaves out the zero before the point.
  return isExact(value) ? Number(value) : value.replace(/^-?(?=\.)/, '$&0')
}

/** Text that the server would read by the session's decimal sign, as a number where one holds it. */
export const toServerNumber = (text: string): bigint | number | string => {
  if (!/^-?\d+(\.\d+)?$/.test(text)) return text
  if (isExact(text)) return Number(text)
  return text.includes('.') ? text : BigInt(text)
}
