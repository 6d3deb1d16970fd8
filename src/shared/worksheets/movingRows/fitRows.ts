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
}

export interface FittedRows extends MovedRows {
  height: number
}

/**
 * Gives the source as many rows as it has now, and moves the cells that belong to them along. An empty source keeps
 * one row for the formulas.
 */
export const fitRows = (given: OpenWorkbook, { sheetId, binding, ...rows }: RowsToFit): FittedRows => {
  const { startRow, count, newCount } = rows
  const sheetIn = ({ sheets }: OpenWorkbook): OpenSheet => {
    const sheet = sheets.find(({ id }) => id === sheetId)
    if (!sheet) throw new Error(`Sheet "${sheetId}" not found in workbook`)
    return sheet
  }
  const sheet = sheetIn(given)
  const block = { ...binding, endRow: startRow + count - 1 }
  const { rows: list, columns: touching, staying: others, models } = findSourceCells(sheet, block)
  // A column may be blank here because its last note belongs to a gone row.
  const columns = new Set([...touching, ...new GoneSheet(sheet, given).sourceCols])
  const staying = new Set([...others].filter((col) => !columns.has(col)))
  const grown = newCount > count ? appendRows(given, sheet, list, newCount - count, staying) : given
  const moved = moveRows(grown, sheetIn(grown), {
    ...rows,
    columns,
    models: grown === given ? models : findSourceCells(sheetIn(grown), block).models,
  })

  const height = Math.max(newCount, Math.min(count, 1))
  if (height >= count) return { ...moved, height }
  const workbook = applyGridEdit(moved.workbook, {
    kind: 'delete_rows',
    sheetName: sheet.name,
    atRow: startRow + height,
    count: count - height,
    stayingCols: staying,
  })
  return { ...moved, height, workbook }
}
