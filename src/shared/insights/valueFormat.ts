export interface ValueFormat {
  /** Absent: `auto`. */
  style?: 'auto' | 'number' | 'currency' | 'percent' | 'compact'
  decimals?: number
  /** ISO 4217. Absent: USD. */
  currencyCode?: string
  /** Whether a percent value of 0.5 is a half. Absent: the numbers shown together decide. */
  isFraction?: boolean
}
