import { type CellRange, doRangesOverlap } from '@/shared/worksheets/cellRange'
import type { CellRows } from '@/shared/worksheets/cellRows'
import { cellAt, withCells } from '@/shared/worksheets/cellRows'
import type { CellScalar } from '@/shared/worksheets/cellScalar'
import { formatCellScalar } from '@/shared/worksheets/formatCellScalar'
import { shiftFormulaRefs } from '@/shared/worksheets/formula/rewrite'
import { findList } from '@/shared/worksheets/movingRows/cellsOfRows'
import { getSheetPopulatedBounds, type OpenSheet } from '@/shared/worksheets/openWorkbook'
import { isSameSheetName } from '@/shared/worksheets/sheetNames'
import type { WorksheetCell } from '@/shared/worksheets/worksheetCell'
import { getCellDisplayScalar } from '@/shared/worksheets/worksheetCell'
import { changeSheet, mutateWorkbook } from './mutateWorkbook'
import { lockedBlock } from './sourceLock'

export type SortDirection = 'asc' | 'desc'

const collator = new Intl.Collator()

interface SortedRow {
  row: number
  key: CellScalar
  text: string
}

const compareKeys = (a: SortedRow, b: SortedRow): number => {
  if (a.key.kind === 'number' && b.key.kind === 'number') return a.key.value - b.key.value
  if (a.key.kind === 'date' && b.key.kind === 'date') return a.key.serial - b.key.serial
  return collator.compare(a.text, b.text)
}

/** The rows in their new order. Empty keys come last in both directions. */
const orderRows = (
  cells: CellRows,
  { startRow, endRow }: CellRange,
  col: number,
  direction: SortDirection,
): number[] => {
  const rows = Array.from({ length: endRow - startRow + 1 }, (_, at): SortedRow => {
    const row = startRow + at
    const key = getCellDisplayScalar(cellAt(cells, row, col))
    return { row, key, text: formatCellScalar(key).toLowerCase() }
  })
  const sign = direction === 'asc' ? 1 : -1
  const filled = rows.filter(({ key }) => key.kind !== 'empty').sort((a, b) => sign * compareKeys(a, b))
  return [...filled, ...rows.filter(({ key }) => key.kind === 'empty')].map(({ row }) => row)
}

/** A formula reads its own row again, and goes on reading all of them, or what doesn't move. */
const movedCell = (
  cell: WorksheetCell | undefined,
  dRow: number,
  { name }: OpenSheet,
  sorted: CellRange,
): WorksheetCell | undefined => {
  if (!cell?.formula) return cell
  const raw = shiftFormulaRefs(cell.formula.raw, dRow, 0, (read, sheetName = name) => {
    const isWhole = read.startRow <= sorted.startRow && read.endRow >= sorted.endRow
    return isWhole || !isSameSheetName(sheetName || name, name) || !doRangesOverlap(read, sorted)
  })
  return { ...cell, formula: { ...cell.formula, raw } }
}

/** Sorts the list around the active cell by its column, or by the one that is told. */
export const sortActiveColumn = (id: string, direction: SortDirection, byCol?: number): boolean =>
  mutateWorkbook(id, `Sort column ${direction === 'asc' ? 'A→Z' : 'Z→A'}`, (scene) => {
    const { sheet, session } = scene
    const sortCol = byCol ?? session.anchor.col
    const bounds = getSheetPopulatedBounds(sheet)
    if (!bounds || bounds.endRow <= Math.max(bounds.startRow, sheet.frozenRows) || lockedBlock(scene)) return
    const sorted = findList(sheet, { row: session.anchor.row, col: sortCol })
    if (!sorted) return { workbook: scene.workbook }
    const before = sheet.cells
    const cells = withCells(before, (draft) =>
      orderRows(before, sorted, sortCol, direction).forEach((from, at) => {
        const row = sorted.startRow + at
        if (row === from) return
        for (let col = sorted.startCol; col <= sorted.endCol; col++)
          draft.set(row, col, movedCell(cellAt(before, from, col), row - from, sheet, sorted))
      }),
    )
    return { workbook: changeSheet(scene, { cells }) }
  })
