/*
 * Short ways to write number formats and aggregated fields for insights. Each aggregation is fixed
 * once through `measureBy`, and the functions it returns take the field, its alias and perhaps a
 * format.
 */
import type { ShelfItem } from '@/shared/insights/shelfItem'
import type { ValueFormat } from '@/shared/insights/valueFormat'

export const asDollars = (decimals = 0): ValueFormat => ({ style: 'currency', currencyCode: 'USD', decimals })
export const asNumber = (decimals = 0): ValueFormat => ({ style: 'number', decimals })
export const asCompact = (decimals = 1): ValueFormat => ({ style: 'compact', decimals })
export const asPercent = (decimals = 1): ValueFormat => ({ style: 'percent', decimals })

/**
 * Without a format the key is left out, rather than set to undefined.
 */
const measureBy =
  (aggregation: ShelfItem['aggregation'], usualFormat?: ValueFormat) =>
  (field: string, alias: string, format = usualFormat): ShelfItem => ({
    field,
    aggregation,
    alias,
    ...(format && { format }),
  })

export const sumOf = measureBy('SUM')
export const averageOf = measureBy('AVG')
export const eachOf = measureBy('NONE')
export const rowCountOf = measureBy('COUNT', asNumber())
