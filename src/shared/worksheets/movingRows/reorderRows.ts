import type { CellRange } from '@/shared/worksheets/cellRange'
import { type CellRows, cellAt, withCells } from '@/shared/worksheets/cellRows'
import { followMovedCells, type ReadCells, shiftFormulaRefs } from '@/shared/worksheets/formula/rewrite'
import type { OpenSheet } from '@/shared/worksheets/openWorkbook'
import { isSameSheetName } from '@/shared/worksheets/sheetNames'
import type { WorksheetCell } from '@/shared/worksheets/worksheetCell'
import { detectAdjacentModeledColumns, readsOtherRows } from './modeledColumns'

const withFormatOf = (cell: WorksheetCell | undefined, other: WorksheetCell | undefined) => {
  if (cell?.format === other?.format) return cell
  const { format: _, ...content } = cell ?? {}
  return { ...content, ...(other?.format && { format: other.format }) }
}

/**
 * The cells of a sheet after a sort; `order` gives the old row of each row of the list. Formulas read their own row and
 * the places with "$" where they stand now, and go on reading other rows. So a column that is filled with one formula
 * still is.
 */
export const reorderRows = (sheet: OpenSheet, list: CellRange, order: readonly number[]): CellRows => {
  const { name, cells } = sheet
  const newRows = new Map(order.map((from, at) => [from, list.startRow + at]))
  const models = detectAdjacentModeledColumns(sheet, () => false, list)

  const findMove = ({ sheetName, isRowFixed, startRow, endRow, startCol }: ReadCells) => {
    const row = startRow === endRow && !isRowFixed ? newRows.get(startRow) : undefined
    const isInList = startCol >= list.startCol && startCol <= list.endCol && isSameSheetName(sheetName, name)
    return row !== undefined && isInList
      ? { sheetName: name, rowDelta: row - startRow, colDelta: 0 }
      : undefined
  }
  const movedCell = (cell: WorksheetCell | undefined, from: number, row: number) => {
    if (!cell?.formula) return cell
    const { raw } = cell.formula
    const moved = readsOtherRows(raw, from)
      ? followMovedCells(raw, { from: name, to: name }, findMove)
      : shiftFormulaRefs(raw, row - from, 0)
    return moved === raw ? cell : { ...cell, formula: { ...cell.formula, raw: moved } }
  }
  return withCells(cells, (draft) => {
    for (let col = list.startCol; col <= list.endCol; col++) {
      const keepsOrder = models.some((model) => model.col === col && model.keepsOrder)
      for (const [from, row] of newRows) {
        const cell = cellAt(cells, from, col)
        draft.set(
          row,
          col,
          keepsOrder ? withFormatOf(cellAt(cells, row, col), cell) : movedCell(cell, from, row),
        )
      }
    }
  })
}
