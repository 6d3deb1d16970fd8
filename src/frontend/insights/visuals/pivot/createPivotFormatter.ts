import type { PivotMatrixResult } from '@/shared/insights/engine/pivot/pivotMatrix'
import { formatInsightNumber } from '@/shared/insights/numbers/formatInsightNumber'
import { fitNumberScale } from '@/shared/insights/numbers/numberScale'
import type { ValueFormat } from '@/shared/insights/valueFormat'

/** Gives all cells the same number of decimals, so that their digits align. */
const alignDecimals = ({
  measureFormat: format = {},
  maxCellValue,
  rows,
  columnTotals,
}: PivotMatrixResult): ValueFormat => {
  const { style = 'auto', decimals } = format
  const isPlain = decimals === undefined && (style === 'auto' || style === 'number')
  // Looks only at the totals: there may be billions of cells.
  const totals = [...columnTotals, ...rows.map(({ rowTotal }) => rowTotal)]
  const hasFractions = totals.some((total) => (total ?? 0) % 1 !== 0)
  return isPlain && maxCellValue >= 1 && hasFractions ? { style: 'number', decimals: 2 } : format
}

/** Writes the cells and totals of a pivot, in the window as in its exports. */
export const createPivotFormatter = (matrix: PivotMatrixResult): ((value: number | null) => string) => {
  const format = alignDecimals(matrix)
  // One scale for all cells, or 1.5 and 30 would be read as 150% and 30%.
  const scale = fitNumberScale({ min: 0, max: matrix.maxCellValue })
  return (value) => formatInsightNumber(value, format, { scale })
}
