import { EMPTY_ROW } from '@/shared/worksheets/cellRows'
import { rewriteFormulaForStructuralEdit } from '@/shared/worksheets/formula/rewrite'
import { mapSheets, type OpenSheet, type OpenWorkbook } from '@/shared/worksheets/openWorkbook'
import type { SourceRangeBinding } from '@/shared/worksheets/sourceRangeBinding'
import { applyGridEdit, mapFormulas, moveCells } from '@/shared/worksheets/structuralEdits'
import { isPopulated, type WorksheetCell } from '@/shared/worksheets/worksheetCell'
import { type DataRows, detectAdjacentModeledColumns } from './modeledColumns'
import { type MovedRows, moveRows, type RowsToMove } from './moveRows'
import { findRowColumns } from './rowColumns'

/** Puts rows under the last data row, and totals take them in. */
const appendRows = (
  workbook: OpenWorkbook,
  { id, name }: OpenSheet,
  { startRow, endRow }: DataRows,
  count: number,
  isModeled: (col: number) => boolean,
): OpenWorkbook => {
  const edit = { kind: 'insert_rows', sheetName: name, atRow: endRow + 1, count } as const
  // In a formula of the data rows, a relative end means "up to my row", not "up to the last".
  const isInData = (row: number, col: number) =>
    row === endRow || (row >= startRow && row < endRow && isModeled(col))
  return mapSheets(workbook, (sheet) => {
    const rewritten = mapFormulas(sheet, (raw, row, col) =>
      rewriteFormulaForStructuralEdit(raw, sheet.name, {
        ...edit,
        expandTouchingRanges: sheet.id === id && isInData(row, col) ? 'absolute' : 'all',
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
 * Gives the sheet as many rows as the source has now, and moves the cells beside them along. Rows that hold
 * something else are kept, and so is one row for the formulas when the source is empty.
 */
export const fitRows = (
  given: OpenWorkbook,
  { sheetId, binding, height: oldHeight, ...rows }: RowsToFit,
): FittedRows => {
  const { startRow, count, newCount, fetched } = rows
  const sheetIn = ({ sheets }: OpenWorkbook): OpenSheet => {
    const sheet = sheets.find(({ id }) => id === sheetId)
    if (!sheet) throw new Error(`Sheet "${sheetId}" not found in workbook`)
    return sheet
  }
  const data = { startRow, endRow: startRow + count - 1 }
  const isSourceColumn = (col: number) => fetched.some((column) => column.col === col)
  const modelsIn = (workbook: OpenWorkbook) =>
    detectAdjacentModeledColumns(sheetIn(workbook), isSourceColumn, data)

  const modeled = new Set(modelsIn(given).map(({ col }) => col))
  const grown =
    newCount > oldHeight
      ? appendRows(
          given,
          sheetIn(given),
          { startRow, endRow: startRow + oldHeight - 1 },
          newCount - oldHeight,
          (col) => modeled.has(col),
        )
      : given
  const models = modelsIn(grown)
  const columns = findRowColumns(grown.sheets, sheetIn(grown), binding, data, models)
  const moved = moveRows(grown, sheetIn(grown), { ...rows, columns, models })

  const isElse = (cell: WorksheetCell | undefined, col: number) =>
    isPopulated(cell) && !columns.has(col) && !modeled.has(col)
  const { name: sheetName, cells } = sheetIn(moved.workbook)
  const fewest = Math.max(newCount, Math.min(oldHeight, 1))
  let height = Math.max(newCount, oldHeight)
  while (height > fewest && !(cells[startRow + height - 1] ?? EMPTY_ROW).some(isElse)) height--
  if (height >= oldHeight) return { ...moved, height }
  const edit = {
    kind: 'delete_rows',
    sheetName,
    atRow: startRow + height,
    count: oldHeight - height,
  } as const
  return { ...moved, height, workbook: applyGridEdit(moved.workbook, edit) }
}
