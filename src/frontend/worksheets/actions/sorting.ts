import type { CellRange } from '@/shared/worksheets/cellRange'
import type { CellRows } from '@/shared/worksheets/cellRows'
import { cellAt, withCells } from '@/shared/worksheets/cellRows'
import type { CellScalar } from '@/shared/worksheets/cellScalar'
import { formatCellScalar } from '@/shared/worksheets/formatCellScalar'
import { shiftFormulaRefs } from '@/shared/worksheets/formula/rewrite'
import { getSheetPopulatedBounds } from '@/shared/worksheets/openWorkbook'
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
const orderRows = (cells: CellRows, band: CellRange, col: number, direction: SortDirection): number[] => {
  const rows = Array.from({ length: heightOf(band) }, (_, at): SortedRow => {
    const row = band.startRow + at
    const key = getCellDisplayScalar(cellAt(cells, row, col))
    return { row, key, text: formatCellScalar(key).toLowerCase() }
  })
  const sign = direction === 'asc' ? 1 : -1
  const filled = rows.filter(({ key }) => key.kind !== 'empty').sort((a, b) => sign * compareKeys(a, b))
  return [...filled, ...rows.filter(({ key }) => key.kind === 'empty')].map(({ row }) => row)
}

const movedCell = (cell: WorksheetCell | undefined, dRow: number): WorksheetCell | undefined =>
  cell?.formula
    ? { ...cell, formula: { ...cell.formula, raw: shiftFormulaRefs(cell.formula.raw, dRow, 0) } }
    : cell

/** Sorts the rows between the frozen ones and the totals, by the active column unless told which. */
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

    const cells = withCells(before, (draft) =>
      orderRows(before, band, byCol ?? scene.session.anchor.col, direction).forEach((from, at) => {
        const row = band.startRow + at
        if (row === from) return
        for (let col = band.startCol; col <= band.endCol; col++) {
          draft.set(row, col, movedCell(cellAt(before, from, col), row - from))
        }
      }),
    )
    return { workbook: changeSheet(scene, { cells }) }
  })
