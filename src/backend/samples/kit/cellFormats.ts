/*
 * Makes the number formats of sample columns, and pairs a format with the formula for the total
 * below it.
 */
import type { NumberFormat } from '@/shared/worksheets/cellFormat'

/**
 * Without an argument `decimals` is left out entirely, while 0 is kept.
 */
const withDecimals = (numberFormat: NumberFormat) => (decimals?: number) => ({
  numberFormat,
  ...(decimals !== undefined && { decimals }),
})

export const INTEGER = { numberFormat: 'integer' } as const
export const decimal = withDecimals('number')
export const currency = withDecimals('currency')
export const percent = withDecimals('percent')

const withTotal =
  (total: string) =>
  <Format>(format: Format) => ({ format, total })

/** The format of a column, with what stands below it. */
export const summed = withTotal('=SUM({above})')
export const averaged = withTotal('=AVERAGE({above})')
