import { EMPTY_ROW } from '@/shared/worksheets/cellRows'
import { rewriteFormulaForStructuralEdit } from '@/shared/worksheets/formula/rewrite'
import { mapSheets, type OpenSheet, type OpenWorkbook } from '@/shared/worksheets/openWorkbook'
import type { SourceRangeBinding } from '@/shared/worksheets/sourceRangeBinding'
import { applyGridEdit, mapFormulas, moveCells } from '@/shared/worksheets/structuralEdits'
import { isPopulated, type WorksheetCell } from '@/shared/worksheets/worksheetCell'
import { detectAdjacentModeledColumns } from './modeledColumns'
import { type MovedRows, moveRows, type RowsToMove } from './moveRows'
import { createSumTest, findRowColumns } from './rowColumns'

/** Puts rows under the last data row, and totals take them in. */
const appendRows = (
  workbook: OpenWorkbook,
  { id, name }: OpenSheet,
  endRow: number,
  count: number,
  isInData: (raw: string, row: number, col: number) => boolean,
): OpenWorkbook => {
  const edit = { kind: 'insert_rows', sheetName: name, atRow: endRow + 1, count } as const
  return mapSheets(workbook, (sheet) => {
    const rewritten = mapFormulas(sheet, (raw, row, col) =>
      rewriteFormulaForStructuralEdit(raw, sheet.name, {
        ...edit,
        // In a formula of the data rows, a relative end means "up to my row", not "up to the last".
        expandTouchingRanges: sheet.id === id && isInData(raw, row, col) ? 'absolute' : 'all',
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
  const isSum = createSumTest(sheetIn(given), binding, data)
  const modelsIn = (workbook: OpenWorkbook) =>
    detectAdjacentModeledColumns(sheetIn(workbook), isSourceColumn, data).filter(
      ({ templateFormula, templateRow, col }) => !isSum(templateFormula, templateRow, col),
    )

  const modeled = new Set(modelsIn(given).map(({ col }) => col))
  const lastRow = startRow + oldHeight - 1
  const isInData = (raw: string, row: number, col: number) =>
    row === lastRow ? !isSum(raw, row, col) : row >= startRow && row < lastRow && modeled.has(col)
  const grown =
    newCount > oldHeight ? appendRows(given, sheetIn(given), lastRow, newCount - oldHeight, isInData) : given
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
