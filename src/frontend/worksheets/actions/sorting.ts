import type { CellRows } from '@/shared/worksheets/cellRows'
import { cellAt, withCells } from '@/shared/worksheets/cellRows'
import type { CellScalar } from '@/shared/worksheets/cellScalar'
import { formatCellScalar } from '@/shared/worksheets/formatCellScalar'
import { shiftFormulaRefs } from '@/shared/worksheets/formula/rewrite'
import { getSheetPopulatedBounds } from '@/shared/worksheets/openWorkbook'
import type { DataRows } from '@/shared/worksheets/refresh/modeledColumns'
import { coversRows, findSortedCells } from '@/shared/worksheets/refresh/rowColumns'
import type { WorksheetCell } from '@/shared/worksheets/worksheetCell'
import { getCellDisplayScalar } from '@/shared/worksheets/worksheetCell'
import { changeSheet, mutateWorkbook } from './mutateWorkbook'
import { heightOf } from './scene'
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
  { startRow, endRow }: DataRows,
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

/** A formula reads its own row again, and goes on reading all of them where it did. */
const movedCell = (
  cell: WorksheetCell | undefined,
  dRow: number,
  sorted: DataRows,
): WorksheetCell | undefined => {
  if (!cell?.formula) return cell
  const raw = shiftFormulaRefs(cell.formula.raw, dRow, 0, (range) => coversRows(range, sorted))
  return { ...cell, formula: { ...cell.formula, raw } }
}

/**
 * Sorts the rows between the frozen ones and the totals, by the active column unless told which. Beyond a
 * blank column, sums and other calculations stay where they are.
 */
export const sortActiveColumn = (id: string, direction: SortDirection, byCol?: number): void =>
  mutateWorkbook(id, `Sort column ${direction === 'asc' ? 'A→Z' : 'Z→A'}`, (scene) => {
    const { cells: before, frozenRows, totalsRowIndex = Number.POSITIVE_INFINITY } = scene.sheet
    const bounds = getSheetPopulatedBounds(scene.sheet)
    if (!bounds || lockedBlock(scene)) return
    const band = {
      ...bounds,
      startRow: frozenRows || bounds.startRow,
      endRow: Math.min(bounds.endRow, totalsRowIndex - 1),
    }
    if (heightOf(band) < 2) return

    const sortCol = byCol ?? scene.session.anchor.col
    const sorted = findSortedCells(scene.workbook.sheets, scene.sheet, band, sortCol)
    if (!sorted) return { workbook: scene.workbook }
    const { columns, rows } = sorted
    const cells = withCells(before, (draft) =>
      orderRows(before, rows, sortCol, direction).forEach((from, at) => {
        const row = rows.startRow + at
        if (row === from) return
        for (const col of columns) draft.set(row, col, movedCell(cellAt(before, from, col), row - from, rows))
      }),
    )
    return { workbook: changeSheet(scene, { cells }) }
  })
