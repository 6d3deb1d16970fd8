import { EMPTY_ROW } from '@/shared/worksheets/cellRows'
import type { OpenSheet } from '@/shared/worksheets/openWorkbook'
import type { SourceRangeBinding } from '@/shared/worksheets/sourceRangeBinding'
import { isPopulated, type WorksheetCell } from '@/shared/worksheets/worksheetCell'

/** A workbook shared without its data has a row count of 0, but still the rows' formulas and formats. */
const countEmptiedRows = ({ cells, totalsRowIndex }: OpenSheet, dataStart: number): number => {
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

const isBlankSourceCell = (cell: WorksheetCell | undefined): boolean =>
  cell?.isSourceCell === true && !isPopulated(cell)

/** How many rows the source takes up on the sheet, also blank ones from when it gave more. */
export const countSheetRows = (sheet: OpenSheet, binding: SourceRangeBinding, dataStart: number): number => {
  if (binding.rowCount === 0) return countEmptiedRows(sheet, dataStart)
  let count = binding.rowCount
  for (;;) {
    const block = (sheet.cells[dataStart + count] ?? EMPTY_ROW).slice(binding.startCol, binding.endCol + 1)
    if (!block.some(isBlankSourceCell) || block.some(isPopulated)) return count
    count++
  }
}
