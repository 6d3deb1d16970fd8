import type { RowValues } from '@/shared/data/cellValue'
import { cellReader } from '@/shared/grid/rows/cellText'
import type { CellFormat } from './cellFormat'
import { type CellRows, type CellsDraft, cellAt, eachCell, withCells } from './cellRows'
import { type CellScalar, EMPTY, isSameScalar, textScalar } from './cellScalar'
import { maxSourceRows, WORKSHEET_HARD_ROW_CAP, WORKSHEET_MAX_COL_COUNT } from './limits'
import { countEmptiedRows } from './movingRows/countEmptiedRows'
import { type FittedRows, fitRows } from './movingRows/fitRows'
import { matchColumns } from './movingRows/matchColumns'
import { modelFormulaAt } from './movingRows/modeledColumns'
import { getSheetPopulatedBounds, mapSheets, type OpenSheet, type OpenWorkbook } from './openWorkbook'
import type { SourceColumnMeta, SourceRangeBinding } from './sourceRangeBinding'
import { readSourceValue } from './sourceValues'
import { applyGridEdit } from './structuralEdits'
import { getCellDisplayScalar, isPopulated } from './worksheetCell'
import type { WorksheetSourceColumn } from './worksheetSource'

export interface SourceRefreshInput {
  workbook: OpenWorkbook
  sheetId: string
  columns: readonly WorksheetSourceColumn[]
  rows: RowValues[]
  /** The columns that tell the rows apart; absent for a source without a key. */
  key?: readonly string[]
  truncated?: boolean
  totalAvailableRows?: number
  capturedAt?: string
}

export interface SourceRefreshOutcome {
  /** It needs a recalculation. */
  workbook: OpenWorkbook
  /** The rows that were taken: fewer than were fetched when the sheet could not hold them all. */
  rowCount: number
  truncated: boolean
  addedRows: number
  removedRows: number
  addedColumns: string[]
  /** The source has them no more; the sheet keeps their last values. */
  removedColumns: string[]
  /** The cells that the user had changed, and that show the source's values again. */
  restoredCells: number
  autoFilledColumns: number[]
  totalsRowShiftedTo?: number
  goneRows?: FittedRows['gone']
  /** The columns with typed values that stayed when the rows beside them moved. */
  leftBehind: readonly number[]
  /** The columns whose formulas read a row elsewhere for each row here, and may read the wrong ones now. */
  uncertain: readonly number[]
}

const HEADER_FORMAT: CellFormat = { bold: true, fillToken: 'subtle' }

interface FetchedColumn extends SourceColumnMeta {
  col: number
  /** The sheet has no values of it from the last refresh. */
  isNew: boolean
  values: readonly CellScalar[]
}

const readColumn = (
  column: SourceColumnMeta,
  { startCol, columns }: SourceRangeBinding,
  rows: readonly RowValues[],
): FetchedColumn => {
  const { name, colOffset } = column
  const read = cellReader(name)
  return {
    ...column,
    col: startCol + colOffset,
    isNew: !columns.some((known) => known.colOffset === colOffset && !known.isMissing),
    values: rows.map((row) => readSourceValue(read(row), column)),
  }
}

/** A cell that stays the same object costs nothing to keep for undo, and no recalculation. */
const writeValue = (
  draft: CellsDraft,
  row: number,
  col: number,
  value: CellScalar,
  columnFormat: CellFormat | undefined,
): void => {
  const cell = draft.at(row, col)
  const format = cell?.format ?? columnFormat
  const isSame =
    cell?.isSourceCell &&
    !cell.formula &&
    cell.format === format &&
    cell.value !== undefined &&
    isSameScalar(cell.value, value)
  if (!isSame) draft.set(row, col, { value, ...(format && { format }), isSourceCell: true })
}

/** How many of the user's own values the source's have replaced. */
const countRestored = (before: CellRows, after: CellRows): number => {
  let count = 0
  eachCell(before, (cell, row, col) => {
    const now = cellAt(after, row, col)
    if ((cell.formula || cell.isSourceCell === false) && now?.isSourceCell)
      count += Number(!isSameScalar(getCellDisplayScalar(cell), getCellDisplayScalar(now)))
  })
  return count
}

/** The user's format for the whole column, so that new rows look like the others; else one for its type. */
const findColumnFormat = (
  { col, inferredFormat, isNew }: FetchedColumn,
  cells: CellRows,
  firstRow: number,
  lastRow: number,
): CellFormat | undefined => {
  const [first, last] = [firstRow, lastRow].map((row) => cellAt(cells, row, col)?.format)
  if (!isNew && first && JSON.stringify(first) === JSON.stringify(last)) return first
  return inferredFormat === 'general' ? undefined : { numberFormat: inferredFormat }
}

/** Nothing for a totals row that was among the deleted ones. */
const movedTotalsRow = (row: number | undefined, oldEnd: number, newEnd: number): number | undefined => {
  if (row === undefined || row <= Math.min(oldEnd, newEnd)) return row
  return row > oldEnd ? row + newEnd - oldEnd : undefined
}

/**
 * Updates a sheet's block from its source. Rows are found again by the source's key, and the user's cells
 * beside them move along. Formulas that are filled down, and ranges over the data, adapt to the number of
 * rows.
 */
export const applySourceRefresh = (input: SourceRefreshInput): SourceRefreshOutcome => {
  const { sheetId, key = [] } = input
  const before = input.workbook.sheets.find(({ id }) => id === sheetId)
  if (!before) throw new Error(`Sheet "${sheetId}" not found in workbook`)
  const { name: sheetName, sourceBinding: binding } = before
  if (!binding) throw new Error(`Sheet "${sheetName}" does not have a SourceRangeBinding`)

  const { known, added } = matchColumns(binding, input.columns, input.rows)
  const columns = [...known, ...added]
  const endCol = binding.endCol + added.length
  const room = Math.min(WORKSHEET_HARD_ROW_CAP - binding.startRow - 2, maxSourceRows(columns.length))
  const rows = input.rows.slice(0, Math.max(0, room))
  const truncated = input.truncated === true || rows.length < input.rows.length
  const fetched = columns
    .filter(({ isMissing }) => !isMissing)
    .map((column) => readColumn(column, binding, rows))

  const widened =
    added.length > 0
      ? applyGridEdit(input.workbook, {
          kind: 'insert_cols',
          sheetName,
          atCol: binding.endCol + 1,
          count: added.length,
        })
      : input.workbook
  const startRow = binding.startRow + Number(binding.hasHeaderRow)
  const oldCount = binding.rowCount || countEmptiedRows(before, startRow)
  const { workbook, height, models, gone, leftBehind, uncertain } = fitRows(widened, {
    sheetId,
    binding: { ...binding, endCol },
    startRow,
    count: oldCount,
    newCount: rows.length,
    fetched,
    key,
  })
  const totalsRowIndex = movedTotalsRow(before.totalsRowIndex, startRow + oldCount - 1, startRow + height - 1)
  let restoredCells = 0
  const withNewRows = (sheet: OpenSheet): OpenSheet => {
    const cells = withCells(sheet.cells, (draft) => {
      for (const column of fetched) {
        const format = findColumnFormat(column, before.cells, startRow, startRow + oldCount - 1)
        if (binding.hasHeaderRow)
          writeValue(draft, binding.startRow, column.col, textScalar(column.name), HEADER_FORMAT)
        for (let at = 0; at < height; at++)
          writeValue(draft, startRow + at, column.col, column.values[at] ?? EMPTY, format)
      }
      // An empty source keeps the formulas of its one row; else a row without data has none.
      const modeledRows = rows.length || height
      for (const model of models)
        for (let row = startRow; row < startRow + height; row++)
          if (row >= startRow + modeledRows) draft.set(row, model.col, undefined)
          else if (!isPopulated(draft.at(row, model.col)))
            draft.set(row, model.col, modelFormulaAt(model, row))
    })
    restoredCells = countRestored(sheet.cells, cells)
    // The sheet also keeps showing the cells that the new rows and columns pushed towards its edges.
    const { endRow: lastRow = 0, endCol: lastCol = 0 } = getSheetPopulatedBounds({ ...sheet, cells }) ?? {}
    const rowsNeeded = Math.max(startRow + height + 19, (totalsRowIndex ?? 0) + 20, lastRow + 1)
    const colsNeeded = added.length > 0 ? Math.max(endCol + 5, lastCol + 1) : 0
    return {
      ...sheet,
      cells,
      totalsRowIndex,
      rowCount: Math.min(WORKSHEET_HARD_ROW_CAP, Math.max(sheet.rowCount, rowsNeeded)),
      colCount: Math.min(WORKSHEET_MAX_COL_COUNT, Math.max(sheet.colCount, colsNeeded)),
      sourceBinding: {
        ...binding,
        endRow: Math.max(binding.startRow, startRow + height - 1),
        endCol,
        columns,
        rowCount: rows.length,
        truncated,
        totalAvailableRows: input.totalAvailableRows ?? binding.totalAvailableRows,
        capturedAt: input.capturedAt ?? new Date().toISOString(),
      },
    }
  }

  const refreshed = mapSheets(workbook, (sheet) => (sheet.id === sheetId ? withNewRows(sheet) : sheet))
  return {
    workbook: refreshed,
    restoredCells,
    rowCount: rows.length,
    truncated,
    addedRows: Math.max(0, rows.length - oldCount),
    removedRows: Math.max(0, oldCount - rows.length),
    addedColumns: added.map(({ name }) => name),
    removedColumns: columns.filter(({ isMissing }) => isMissing).map(({ name }) => name),
    autoFilledColumns: rows.length > oldCount ? models.map(({ col }) => col) : [],
    totalsRowShiftedTo: totalsRowIndex,
    goneRows: gone,
    leftBehind,
    uncertain,
  }
}
