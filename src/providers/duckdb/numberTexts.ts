import { readDollars } from '@/shared/data/readDollars'
import { withoutNoise } from '@/shared/grid/numbers/withoutNoise'

const INT64_MIN = -(2n ** 63n)
const INT64_MAX = 2n ** 63n - 1n

const WHOLE_STRING_RE = /^(-?\d+)(?:\.0*)?$/
const FLOAT_STRING_RE = /^-?(?:\d+(?:\.\d*)?|\.\d+)(?:[eE][+-]?\d+)?$/

export const isInt64 = (value: bigint): boolean => value >= INT64_MIN && value <= INT64_MAX

/** Accepts "12.00" too, since a decimal column writes whole numbers like that. */
export const isWholeString = (text: string): boolean => WHOLE_STRING_RE.test(text.trim())

/** A whole number of 64 bits, or null. */
export const parseBigIntString = (text: string): bigint | null => {
  const digits = WHOLE_STRING_RE.exec(text.trim())?.[1]
  if (digits === undefined) return null
  const value = BigInt(digits)
  return isInt64(value) ? value : null
}

/** The digits of an exact number, or nothing. */
export const readDecimal = (value: unknown): string | undefined => {
  const text = String(typeof value === 'number' ? withoutNoise(value) : value).trim()
  const digits = /^-?\d/.test(text) ? text : (readDollars(text)?.toFixed(2) ?? '')
  return /^-?\d+(\.\d+)?$/.test(digits) ? digits : undefined
}

export const parseDoubleString = (text: string): number | null => {
  const digits = text.trim()
  // As databases write what is no number, and JSON can't.
  if (/^(NaN|-?Infinity)$/.test(digits)) return Number(digits)
  if (!FLOAT_STRING_RE.test(digits)) return readDollars(digits)
  const value = Number(digits)
  return Number.isFinite(value) ? value : null
}
