import { groupBy } from '@/shared/groupBy'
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
 * The cells of a sheet after a sort; `order` gives the old row of each row of the list. A column that is filled with
 * one formula still is. A lone formula goes on reading the same cells, and the same ranges.
 */
export const reorderRows = (sheet: OpenSheet, list: CellRange, order: readonly number[]): CellRows => {
  const { name, cells } = sheet
  const newRows = new Map(order.map((from, at) => [from, list.startRow + at]))
  const models = detectAdjacentModeledColumns(sheet, () => false, list)
  const formulaAt = (row: number, col: number) => cellAt(cells, row, col)?.formula?.raw ?? ''

  const findMove = ({ sheetName, startRow, endRow, startCol }: ReadCells) => {
    const row = startRow === endRow ? newRows.get(startRow) : undefined
    const isInList = startCol >= list.startCol && startCol <= list.endCol && isSameSheetName(sheetName, name)
    return row !== undefined && isInList
      ? { sheetName: name, rowDelta: row - startRow, colDelta: 0 }
      : undefined
  }
  /** By row, the formula as it would read in the last row, where others have it, too, and it reads no other rows. */
  const findFilledDown = (col: number): ReadonlyMap<number, string> => {
    const rows = order.filter((row) => formulaAt(row, col))
    const groups = groupBy(rows, (row) => shiftFormulaRefs(formulaAt(row, col), list.endRow - row, 0))
    return new Map(
      [...groups].flatMap(([inLastRow, [row = 0, ...others]]): [number, string][] =>
        others.length === 0 || readsOtherRows(formulaAt(row, col), row)
          ? []
          : [row, ...others].map((each) => [each, inLastRow]),
      ),
    )
  }
  const moveFormulas = (col: number) => {
    const filledDown = findFilledDown(col)
    const movedFormula = (from: number, row: number): string => {
      const inLastRow = filledDown.get(from)
      if (inLastRow === undefined)
        return followMovedCells(formulaAt(from, col), { from: name, to: name }, findMove)
      // Mostly, the row has that formula already.
      return filledDown.get(row) === inLastRow
        ? formulaAt(row, col)
        : shiftFormulaRefs(inLastRow, row - list.endRow, 0)
    }
    return (from: number, row: number): WorksheetCell | undefined => {
      const cell = cellAt(cells, from, col)
      if (!cell?.formula) return cell
      const raw = movedFormula(from, row)
      return raw === cell.formula.raw ? cell : { ...cell, formula: { ...cell.formula, raw } }
    }
  }
  return withCells(cells, (draft) => {
    for (let col = list.startCol; col <= list.endCol; col++) {
      const keepsOrder = models.some((model) => model.col === col && model.keepsOrder)
      const movedCell = keepsOrder
        ? (from: number, row: number) => withFormatOf(cellAt(cells, row, col), cellAt(cells, from, col))
        : moveFormulas(col)
      for (const [from, row] of newRows) draft.set(row, col, movedCell(from, row))
    }
  })
}
