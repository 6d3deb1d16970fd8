/** `NONE` leaves the values as they are. */
export const AGGREGATIONS = ['SUM', 'AVG', 'COUNT', 'COUNT_DISTINCT', 'MIN', 'MAX', 'NONE'] as const

export type Aggregation = (typeof AGGREGATIONS)[number]
