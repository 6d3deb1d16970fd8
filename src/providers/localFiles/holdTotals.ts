/** A number of the last row, and what stands above it. */
export interface Total {
  total: number
  sum: number
  /** How many numbers above it aren't zero. */
  count: number
}

/** Rounding errors are far smaller, and cents far larger. */
const TOLERANCE = 1e-9

/** Whether each number is the sum of those above. A few of them may be so by chance. */
export const holdTotals = (numbers: Total[]): boolean =>
  numbers.some(({ count }) => count > 2) &&
  numbers.every(({ total, sum }) => Math.abs(total - sum) <= Math.abs(total) * TOLERANCE)
