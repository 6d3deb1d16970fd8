export interface ValueFormat {
  /** Absent: `auto`. */
  style?: 'auto' | 'number' | 'currency' | 'percent' | 'compact'
  decimals?: number
  /** ISO 4217. Absent: USD. */
  currencyCode?: string
}
