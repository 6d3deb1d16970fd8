import { groupBy } from '@/shared/groupBy'
import type { CellRange } from '@/shared/worksheets/cellRange'
import { type CellRows, cellAt, withCells } from '@/shared/worksheets/cellRows'
import { followMovedCells, type ReadCells, shiftFormulaRefs } from '@/shared/worksheets/formula/rewrite'
import type { OpenSheet } from '@/shared/worksheets/openWorkbook'
import { isSameSheetName } from '@/shared/worksheets/sheetNames'
import { getCellDisplayScalar, type WorksheetCell } from '@/shared/worksheets/worksheetCell'
import { detectAdjacentModeledColumns, readsOtherRows } from './modeledColumns'

const withFormatOf = (cell: WorksheetCell | undefined, other: WorksheetCell | undefined) => {
  if (cell?.format === other?.format) return cell
  const { format: _, ...content } = cell ?? {}
  return { ...content, ...(other?.format && { format: other.format }) }
}

/** The same cell when the formula is its own. */
const withFormula = (cell: WorksheetCell, raw: string): WorksheetCell =>
  cell.formula?.raw === raw ? cell : { ...cell, formula: { cached: getCellDisplayScalar(cell), raw } }

/**
 * The cells of a sheet after a sort; `order` gives the old row of each row of the list. A column that is filled with
 * one formula still is. A lone formula goes on reading the same cells, and ranges keep their places.
 */
export const reorderRows = (sheet: OpenSheet, list: CellRange, order: readonly number[]): CellRows => {
  const { name, cells } = sheet
  const { startRow, startCol, endRow, endCol } = list
  const newRows = new Map(order.map((from, at) => [from, startRow + at]))
  const models = detectAdjacentModeledColumns(sheet, () => false, list)

  const findMove = (read: ReadCells) => {
    const newRow = read.startRow === read.endRow ? newRows.get(read.startRow) : undefined
    const isInList = read.startCol >= startCol && read.startCol <= endCol
    return newRow !== undefined && isInList && isSameSheetName(read.sheetName, name)
      ? { sheetName: name, rowDelta: newRow - read.startRow, colDelta: 0 }
      : undefined
  }
  const formulaAt = (row: number, col: number) => cellAt(cells, row, col)?.formula?.raw ?? ''
  /** Of each row whose formula others have, too, and which reads no other rows in any: all rows that have it. */
  const findFilledRows = (col: number): ReadonlyMap<number, readonly number[]> => {
    const rows = order.filter((row) => formulaAt(row, col))
    const groups = [
      ...groupBy(rows, (row) => shiftFormulaRefs(formulaAt(row, col), endRow - row, 0)).values(),
    ]
    const filled = groups.filter(
      ([row = 0, ...others]) => others.length > 0 && !readsOtherRows(formulaAt(row, col), row),
    )
    return new Map(filled.flatMap((group) => group.map((row) => [row, group])))
  }
  return withCells(cells, (draft) => {
    for (let col = startCol; col <= endCol; col++) {
      const keepsOrder = models.some((model) => model.col === col && model.keepsOrder)
      const filledRows = keepsOrder ? undefined : findFilledRows(col)
      const movedFormula = (from: number, row: number): string => {
        const [raw, filled] = [formulaAt(from, col), filledRows?.get(from)]
        if (!filled) return followMovedCells(raw, { from: name, to: name }, findMove)
        return filledRows?.get(row) === filled ? formulaAt(row, col) : shiftFormulaRefs(raw, row - from, 0)
      }
      for (const [from, row] of newRows) {
        const cell = cellAt(cells, from, col)
        if (keepsOrder) draft.set(row, col, withFormatOf(cellAt(cells, row, col), cell))
        else draft.set(row, col, cell?.formula ? withFormula(cell, movedFormula(from, row)) : cell)
      }
    }
  })
}
