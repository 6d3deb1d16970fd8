/** How dates are grouped. An absent bucket means `raw`: the exact value. */
export type DateBucket = 'raw' | 'year' | 'quarter' | 'month' | 'week' | 'day' | 'iso_day' | 'iso_month'
