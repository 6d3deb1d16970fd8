import { rewriteFormulaForStructuralEdit } from '@/shared/worksheets/formula/rewrite'
import { mapSheets, type OpenSheet, type OpenWorkbook } from '@/shared/worksheets/openWorkbook'
import type { SourceRangeBinding } from '@/shared/worksheets/sourceRangeBinding'
import { applyGridEdit, mapFormulas, moveCells } from '@/shared/worksheets/structuralEdits'
import { findSourceCells } from './cellsOfRows'
import { type MovedRows, moveRows, type RowsToMove } from './moveRows'

/** Puts rows under the last data row, and totals take them in. */
const appendRows = (
  workbook: OpenWorkbook,
  { id, name }: OpenSheet,
  place: { atRow: number; count: number; stayingCols: ReadonlySet<number> },
  isFilledDown: (row: number, col: number) => boolean,
): OpenWorkbook => {
  const edit = { kind: 'insert_rows', sheetName: name, ...place } as const
  return mapSheets(workbook, (sheet) => {
    const rewritten = mapFormulas(sheet, (raw, row, col) =>
      rewriteFormulaForStructuralEdit(raw, sheet.name, {
        ...edit,
        // In a formula that is filled down, a relative end means "up to my row", not "up to the last".
        expandTouchingRanges: sheet.id === id && isFilledDown(row, col) ? 'absolute' : 'all',
      }),
    )
    return sheet.id === id ? moveCells(rewritten, edit) : rewritten
  })
}

export interface RowsToFit extends Omit<RowsToMove, 'columns' | 'models'> {
  sheetId: string
  binding: SourceRangeBinding
  /** How many rows the source takes up on the sheet, also blank ones from when it gave more. */
  height: number
}

export interface FittedRows extends MovedRows {
  height: number
}

/**
 * Gives the source as many rows as it has now, and moves the cells that belong to them along. An empty source keeps
 * one row for the formulas.
 */
export const fitRows = (
  given: OpenWorkbook,
  { sheetId, binding, height: oldHeight, ...rows }: RowsToFit,
): FittedRows => {
  const { startRow, newCount } = rows
  const sheetIn = ({ sheets }: OpenWorkbook): OpenSheet => {
    const sheet = sheets.find(({ id }) => id === sheetId)
    if (!sheet) throw new Error(`Sheet "${sheetId}" not found in workbook`)
    return sheet
  }
  const sheet = sheetIn(given)
  const lastRow = startRow + oldHeight - 1
  const block = { ...binding, endRow: lastRow }
  const { columns, models, staying } = findSourceCells(sheet, block)
  const isFilledDown = (row: number, col: number) =>
    row >= startRow && row <= lastRow && models.some((model) => model.col === col)
  const place = { atRow: lastRow + 1, count: newCount - oldHeight, stayingCols: staying }
  const grown = newCount > oldHeight ? appendRows(given, sheet, place, isFilledDown) : given
  const moved = moveRows(grown, sheetIn(grown), {
    ...rows,
    columns,
    models: findSourceCells(sheetIn(grown), block).models,
  })

  const height = Math.max(newCount, Math.min(oldHeight, 1))
  if (height >= oldHeight) return { ...moved, height }
  const workbook = applyGridEdit(moved.workbook, {
    kind: 'delete_rows',
    sheetName: sheet.name,
    atRow: startRow + height,
    count: oldHeight - height,
    stayingCols: staying,
  })
  return { ...moved, height, workbook }
}
