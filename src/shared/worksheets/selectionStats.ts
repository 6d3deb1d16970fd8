import { addNumbers } from './calculation/coercion'
import { type CellRange, orderedRange } from './cellRange'
import { eachCell } from './cellRows'
import type { OpenSheet } from './openWorkbook'
import { getCellDisplayScalar } from './worksheetCell'

/** `avg`, `min` and `max` are absent when no number is selected. */
interface SelectionStats {
  /** Cells that show anything. */
  count: number
  /** Dates, booleans and texts of digits are not numbers here. */
  numericCount: number
  sum: number
  avg?: number
  min?: number
  max?: number
}

export const computeSelectionStats = (sheet: Pick<OpenSheet, 'cells'>, range: CellRange): SelectionStats => {
  const stats = { count: 0, numericCount: 0, sum: 0 }
  let min = Infinity
  let max = -Infinity
  eachCell(
    sheet.cells,
    (cell) => {
      const scalar = getCellDisplayScalar(cell)
      if (scalar.kind !== 'empty') stats.count++
      if (scalar.kind !== 'number') return
      stats.numericCount++
      stats.sum = addNumbers(stats.sum, scalar.value)
      min = Math.min(min, scalar.value)
      max = Math.max(max, scalar.value)
    },
    orderedRange(range),
  )
  return stats.numericCount === 0 ? stats : { ...stats, avg: stats.sum / stats.numericCount, min, max }
}
