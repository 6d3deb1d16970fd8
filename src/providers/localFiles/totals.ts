const TOTAL =
  /total|\bsum\b|summ?[ae]|gesamt|somme|soma\b|razem|celkem|spolu|összesen|yhteensä|toplam|итог|всего|разом|σύνολο|合[計计]|[總总][計计]|합계|총계/iu

const findStart = (row: readonly string[]): number => row.findIndex((text) => text !== '')

/**
 * Whether the last row is called a total, or has no name where the row above it has one. The numbers of a small table
 * may add up by chance.
 */
export const isCalledTotal = (last: readonly string[], above: readonly string[]): boolean =>
  last.some((text) => TOTAL.test(text)) || findStart(last) > findStart(above)

/** A total stands below so many rows at least. */
export const FEWEST_ADDED = 3

/** Rounding errors are far smaller, and cents far larger. */
const TOLERANCE = 1e-9

export const isSum = (total: number, sum: number): boolean =>
  Math.abs(total - sum) <= Math.abs(total) * TOLERANCE
