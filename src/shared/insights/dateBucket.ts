/** How dates are grouped. An absent bucket means `raw`: the exact value. */
export const DATE_BUCKETS = [
  'raw',
  'year',
  'quarter',
  'month',
  'week',
  'day',
  'iso_day',
  'iso_month',
] as const

export type DateBucket = (typeof DATE_BUCKETS)[number]
