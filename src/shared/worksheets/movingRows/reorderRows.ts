import { groupBy } from '@/shared/groupBy'
import type { CellRange } from '@/shared/worksheets/cellRange'
import { type CellRows, cellAt, withCells } from '@/shared/worksheets/cellRows'
import { followMovedCells, type ReadCells, shiftFormulaRefs } from '@/shared/worksheets/formula/rewrite'
import { cornersOf } from '@/shared/worksheets/formula/syntaxTree'
import type { OpenSheet } from '@/shared/worksheets/openWorkbook'
import { isSameSheetName } from '@/shared/worksheets/sheetNames'
import type { WorksheetCell } from '@/shared/worksheets/worksheetCell'
import { findRowsReadElsewhere, isElsewhere, readsOtherRows, referencesOf } from './modeledColumns'

const withFormatOf = (cell: WorksheetCell | undefined, other: WorksheetCell | undefined) => {
  if (cell?.format === other?.format) return cell
  const { format: _, ...content } = cell ?? {}
  return { ...content, ...(other?.format && { format: other.format }) }
}

/**
 * The cells of a sheet after a sort; `order` gives the old row of each row of the list. A column that is filled with
 * one formula still is. What stays is read on by the same rows. A lone formula goes on reading the same ranges, too.
 */
export const reorderRows = (sheet: OpenSheet, list: CellRange, order: readonly number[]): CellRows => {
  const { name, cells } = sheet
  const newRows = new Map(order.map((from, at) => [from, list.startRow + at]))
  const formulaAt = (row: number, col: number) => cellAt(cells, row, col)?.formula?.raw ?? ''

  /** Of two rows, only the second can go on from the other in its own column. */
  const isOfMost = (count: number, raw: string, col: number) =>
    2 * count + Number(referencesOf(raw).some((node) => cornersOf(node)[0].col === col)) > order.length

  const findMove = ({ sheetName, startRow, endRow, startCol }: ReadCells) => {
    const row = startRow === endRow ? newRows.get(startRow) : undefined
    const isInList = startCol >= list.startCol && startCol <= list.endCol && isSameSheetName(sheetName, name)
    return row !== undefined && isInList
      ? { sheetName: name, rowDelta: row - startRow, colDelta: 0 }
      : undefined
  }
  /** Moves the cells of one column. */
  const moveColumn = (col: number) => {
    const rows = order.filter((row) => formulaAt(row, col))
    const groups = groupBy(rows, (row) => shiftFormulaRefs(formulaAt(row, col), list.endRow - row, 0))
    const filledDown = new Set<number>()
    for (const group of groups.values()) {
      const [row = 0] = group
      const raw = formulaAt(row, col)
      // After a sort, no two rows read alike what stays.
      const hasOwnRow = findRowsReadElsewhere(referencesOf(raw), name).length > 0
      if (!readsOtherRows(referencesOf(raw), row, name)) {
        if (group.length > 1 || hasOwnRow) for (const each of group) filledDown.add(each)
      } else if (isOfMost(group.length, raw, col) && !hasOwnRow)
        return (from: number, to: number) => withFormatOf(cellAt(cells, to, col), cellAt(cells, from, col))
    }
    return (from: number, to: number) => {
      const cell = cellAt(cells, from, col)
      if (!cell?.formula) return cell
      const { raw } = cell.formula
      const moved = filledDown.has(from)
        ? shiftFormulaRefs(raw, to - from, 0, (node) => isElsewhere(node, name))
        : followMovedCells(raw, { from: name, to: name }, findMove)
      return moved === raw ? cell : { ...cell, formula: { ...cell.formula, raw: moved } }
    }
  }
  return withCells(cells, (draft) => {
    for (let col = list.startCol; col <= list.endCol; col++) {
      const movedCell = moveColumn(col)
      for (const [from, to] of newRows) draft.set(to, col, movedCell(from, to))
    }
  })
}
