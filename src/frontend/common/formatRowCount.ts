/**
 * Shortens counts from a thousand up: 1500 becomes "1.5k".
 */
export const formatRowCount = (rows: number): string => {
  if (rows >= 1_000_000) return `${(rows / 1_000_000).toFixed(1)}M`
  return rows >= 1_000 ? `${(rows / 1_000).toFixed(1)}k` : String(rows)
}
