import type { CellRange } from '@/shared/worksheets/cellRange'
import { cellAt } from '@/shared/worksheets/cellRows'
import { rewriteFormulaForStructuralEdit } from '@/shared/worksheets/formula/rewrite'
import { cornersOf } from '@/shared/worksheets/formula/syntaxTree'
import { mapSheets, type OpenSheet, type OpenWorkbook } from '@/shared/worksheets/openWorkbook'
import { mapFormulas, moveCells } from '@/shared/worksheets/structuralEdits'
import { isTable, readsOwnRow, referencesOf, repeatsAbove } from './modeledColumns'

/** Puts blank rows under a list, and the totals of the list take them in. Some columns may stay as they are. */
export const appendRows = (
  workbook: OpenWorkbook,
  { id, name, cells }: OpenSheet,
  list: CellRange,
  count: number,
  stayingCols?: ReadonlySet<number>,
): OpenWorkbook => {
  const edit = { kind: 'insert_rows', sheetName: name, atRow: list.endRow + 1, count, stayingCols } as const
  /** Whether the formula above reads on to this row, too: then both were typed, and read the whole list. */
  const isTableAbove = (row: number, col: number) =>
    referencesOf(cellAt(cells, row - 1, col)?.formula?.raw ?? '').some(
      (node) => isTable(node) && !node.sheetName && cornersOf(node)[1].row === row,
    )
  // In a formula that is filled down, a relative end means "up to my row", not "up to the last".
  const isFilledDown = (raw: string, row: number, col: number) =>
    repeatsAbove(cells, row, col) || (readsOwnRow(raw, row, list) && !isTableAbove(row, col))
  return mapSheets(workbook, (sheet) => {
    const rewritten = mapFormulas(sheet, (raw, row, col) =>
      rewriteFormulaForStructuralEdit(raw, sheet.name, {
        ...edit,
        expandTouchingRanges:
          sheet.id === id && row === list.endRow && isFilledDown(raw, row, col) ? 'absolute' : 'all',
      }),
    )
    return sheet.id === id ? moveCells(rewritten, edit) : rewritten
  })
}
