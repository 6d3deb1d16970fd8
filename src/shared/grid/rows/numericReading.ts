/** A text read as a number. */
export interface NumericReading {
  /** The nearest float. */
  float: number
  /** What `float` lacks of a large whole number: 1 for 9007199254740993. NaN for other large numbers. */
  rest: number
}

const restOf = (text: string, float: number): number =>
  Number.isFinite(float) && /^\s*[+-]?\d+\s*$/.test(text) ? Number(BigInt(text) - BigInt(float)) : Number.NaN

/** Nothing for a text with units, group separators or no digits at all. */
export const readNumber = (value: string | number): NumericReading | undefined => {
  const float = Number(value)
  if (Number.isNaN(float) || (float === 0 && String(value).trim() === '')) return undefined
  const isExact = Math.abs(float) <= Number.MAX_SAFE_INTEGER
  return { float, rest: isExact ? 0 : restOf(String(value), float) }
}

/** Whole numbers compare to their last digit, others as floats. */
export const compareReadings = (a: NumericReading, b: NumericReading): number =>
  a.float === b.float ? a.rest - b.rest || 0 : a.float < b.float ? -1 : 1
