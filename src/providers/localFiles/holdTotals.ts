/** A number of the last row, and what stands above it. */
export interface Total {
  total: number
  sum: number
  /** How many numbers above it aren't zero. */
  count: number
}

/** Rounding errors are far smaller, and cents far larger. */
const TOLERANCE = 1e-9

export const isSum = ({ total, sum }: Total): boolean => Math.abs(total - sum) <= Math.abs(total) * TOLERANCE

/** Whether each number is the sum of those above. The sum of one or two may be chance. */
export const holdTotals = (numbers: Total[]): boolean =>
  numbers.some(({ count }) => count > 2) && numbers.every(isSum)
