import type { ColumnMeaning } from './describeColumn'

/** Of several measures the one with the highest mark is proposed: a total, best of money; guesses come last. */
export const rateMeasure = ({ isSure, adds, writing }: ColumnMeaning): number => {
  const isTotal = adds === 'SUM'
  return (isSure ? 4 : 0) + (isTotal ? 2 : 0) + (isTotal && writing.as === 'money' ? 1 : 0)
}
