import type { OpenSheet, OpenWorkbook } from '@/shared/worksheets/openWorkbook'
import type { SourceRangeBinding } from '@/shared/worksheets/sourceRangeBinding'
import { applyGridEdit } from '@/shared/worksheets/structuralEdits'
import { appendRows } from './appendRows'
import { findSourceCells } from './cellsOfRows'
import { GoneSheet } from './goneSheet'
import { type MovedRows, moveRows, type RowsToMove } from './moveRows'

interface RowsToFit extends Omit<RowsToMove, 'columns' | 'models'> {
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
  const { rows: list, columns: touching, staying: others } = findSourceCells(sheet, block)
  // A column may be blank here because its last note belongs to a gone row.
  const columns = new Set([...touching, ...new GoneSheet(sheet, given).sourceCols])
  const staying = new Set([...others].filter((col) => !columns.has(col)))
  const grown = newCount > oldHeight ? appendRows(given, sheet, list, newCount - oldHeight, staying) : given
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
