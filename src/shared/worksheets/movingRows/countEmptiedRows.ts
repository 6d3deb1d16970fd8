import { EMPTY_ROW } from '@/shared/worksheets/cellRows'
import type { OpenSheet } from '@/shared/worksheets/openWorkbook'
import { isPopulated, type WorksheetCell } from '@/shared/worksheets/worksheetCell'

/** A workbook shared without its data has a row count of 0, but still the rows' formulas and formats. */
export const countEmptiedRows = ({ cells, totalsRowIndex }: OpenSheet, dataStart: number): number => {
  const hasTotals = totalsRowIndex !== undefined && totalsRowIndex >= dataStart
  const isSource = (cell: WorksheetCell | undefined) => cell?.isSourceCell === true && !cell.formula
  let count = 0
  let countWithSourceCells = 0
  for (let row = dataStart; row < (hasTotals ? totalsRowIndex : cells.length); row++) {
    const cellsOfRow = cells[row] ?? EMPTY_ROW
    const isMarked = cellsOfRow.some((cell) => cell?.formula || cell?.isSourceCell)
    const isBlankAboveTotals = hasTotals && !cellsOfRow.some(isPopulated)
    if (!(isMarked || isBlankAboveTotals) || cellsOfRow.some((cell) => isSource(cell) && isPopulated(cell)))
      break
    count++
    if (cellsOfRow.some(isSource)) countWithSourceCells = count
  }
  // Formulas below the last source cell are totals that the user wrote by hand.
  return hasTotals || countWithSourceCells === 0 ? count : countWithSourceCells
}
