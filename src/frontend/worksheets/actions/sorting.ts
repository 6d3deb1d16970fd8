/*
 * Sorts one list of a sheet by one column. The list is found around the active cell, the keys of
 * its rows are read and ordered into a sequence of row indices, and `reorderRows` builds the new
 * cells from that sequence. The change goes through `mutateWorkbook` as one named step.
 */
import type { CellRange } from '@/shared/worksheets/cellRange'
import { type CellRows, cellAt } from '@/shared/worksheets/cellRows'
import type { CellScalar } from '@/shared/worksheets/cellScalar'
import { formatCellScalar } from '@/shared/worksheets/formatCellScalar'
import { findList } from '@/shared/worksheets/movingRows/cellsOfRows'
import { reorderRows } from '@/shared/worksheets/movingRows/reorderRows'
import { getSheetPopulatedBounds } from '@/shared/worksheets/openWorkbook'
import { getCellDisplayScalar } from '@/shared/worksheets/worksheetCell'
import { changeSheet, mutateWorkbook } from './mutateWorkbook'
import { lockedBlock } from './sourceLock'

export type SortDirection = 'asc' | 'desc'

/**
 * One collator for all comparisons, with the default locale. It has no numeric option, so as text
 * "10" comes before "2".
 */
const collator = new Intl.Collator()

interface SortedRow {
  row: number
  key: CellScalar
  text: string
}

/**
 * Two numbers or two dates compare by value; any other pair, mixed ones included, compares by
 * text. That puts 10 before "apple".
 */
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
    // `at` counts within the list, while `row` is the index on the sheet that the result must
    // carry.
    const row = startRow + at
    const key = getCellDisplayScalar(cellAt(cells, row, col))
    return { row, key, text: formatCellScalar(key).toLowerCase() }
  })
  // Turning the sign, rather than reversing the result, keeps rows with equal keys in their
  // present order in both directions.
  const sign = direction === 'asc' ? 1 : -1
  const filled = rows.filter(({ key }) => key.kind !== 'empty').sort((a, b) => sign * compareKeys(a, b))
  // Old row indices from top to bottom: keys 10, apple, blank, 2 in rows 1 to 4 give 4, 1, 2, 3
  // ascending and 2, 1, 4, 3 descending.
  return [...filled, ...rows.filter(({ key }) => key.kind === 'empty')].map(({ row }) => row)
}

/** Sorts the list around the active cell by its column, or by the one that is told. */
export const sortActiveColumn = (id: string, direction: SortDirection, byCol?: number): boolean =>
  mutateWorkbook(id, `Sort column ${direction === 'asc' ? 'A→Z' : 'Z→A'}`, (scene) => {
    const { sheet, session } = scene
    const sortCol = byCol ?? session.anchor.col
    const bounds = getSheetPopulatedBounds(sheet)
    // `endRow` is an index and `frozenRows` a count, so at least two rows are needed below the
    // frozen ones: with one frozen row, the cells must reach index 2. A locked source stops the
    // sort wherever the list lies on the sheet.
    if (!bounds || bounds.endRow <= Math.max(bounds.startRow, sheet.frozenRows) || lockedBlock(scene)) return
    const sorted = findList(sheet, { row: session.anchor.row, col: sortCol })
    if (!sorted) return { workbook: scene.workbook }
    // A list of one row has no other order.
    if (sorted.endRow <= sorted.startRow) return
    const cells = reorderRows(sheet, sorted, orderRows(sheet.cells, sorted, sortCol, direction))
    return { workbook: changeSheet(scene, { cells }) }
  })
