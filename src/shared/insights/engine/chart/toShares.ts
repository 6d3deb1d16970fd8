import type { ChartSeries } from './chartData'
import { finiteOrZero } from './finiteOrZero'

/** Away from zero at a half, judged by the number's exact value: 1.005 lies just below and gives 1. */
const roundToHundredths = (value: number): number => Number(value.toFixed(2)) + 0

/** Each value as its share of 100 within its category. */
export const toShares = (series: ChartSeries[], categoryCount: number): ChartSeries[] => {
  const sums = Array.from({ length: categoryCount }, (_, index) =>
    series.reduce((sum, { values }) => sum + Math.abs(finiteOrZero(values[index])), 0),
  )
  return series.map((one) => ({
    ...one,
    rawValues: one.values,
    values: one.values.map((value, index) => {
      const sum = sums[index]
      return value === null ? null : sum ? roundToHundredths((value / sum) * 100) : 0
    }),
  }))
}
