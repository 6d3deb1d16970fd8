/*
 * Turns a workbook id into the workbook, shown sheet and session that actions work on, and holds
 * the cell arithmetic they share. Coordinates count from zero and ranges include both ends. A
 * scene is a snapshot of the store, so after a change it has to be looked up again. Sheets are
 * never altered in place: growing one returns a new object.
 */
import type { CellSelection, WorksheetSession } from '@/frontend/worksheets/session'
import { updateWorkbook, useWorksheetStore, type WorksheetState } from '@/frontend/worksheets/worksheetStore'
import { clamp } from '@/shared/clamp'
import { type CellCoord, type CellRange, normalizeRange } from '@/shared/worksheets/cellRange'
import { cellAt } from '@/shared/worksheets/cellRows'
import { WORKSHEET_HARD_ROW_CAP, WORKSHEET_MAX_COL_COUNT } from '@/shared/worksheets/limits'
import { activeSheetOf, type OpenSheet, type OpenWorkbook } from '@/shared/worksheets/openWorkbook'
import { formatCellRef, formatRangeRef } from '@/shared/worksheets/references'
import type { WorksheetCell } from '@/shared/worksheets/worksheetCell'

/** An open workbook as the user has it before them. Actions work on it, and views select from it. */
export interface Scene {
  workbook: OpenWorkbook
  /** The one that is shown. */
  sheet: OpenSheet
  session: WorksheetSession
}

/**
 * The default state is read anew at each call. The returned object is new each time even if
 * nothing changed, so a comparison should look at its parts. Undefined if the workbook, its active
 * sheet or its session is missing.
 */
export const findScene = (
  id: string,
  state: WorksheetState = useWorksheetStore.getState(),
): Scene | undefined => {
  const [workbook, session] = [state.workbooks[id], state.sessions[id]]
  const sheet = workbook && activeSheetOf(workbook)
  return workbook && sheet && session && { workbook, sheet, session }
}

/**
 * Merges into the newest session, not into one the caller read earlier, so fields outside the
 * patch keep later changes. Does nothing for a workbook without a session.
 */
export const updateSession = (id: string, patch: Partial<WorksheetSession>): void => {
  const session = useWorksheetStore.getState().sessions[id]
  if (session) updateWorkbook(id, { session: { ...session, ...patch } })
}

export const findSheet = ({ sheets }: OpenWorkbook, sheetId: string): OpenSheet | undefined =>
  sheets.find(({ id }) => id === sheetId)

/**
 * Ignores case; `findSheet` compares ids exactly.
 */
export const findSheetByName = ({ sheets }: OpenWorkbook, wanted: string): OpenSheet | undefined =>
  sheets.find(({ name }) => name.toLowerCase() === wanted.toLowerCase())

/**
 * The focus may lie above or left of the anchor, so the corners are put in order first.
 */
export const selectedRange = ({ anchor, focus }: CellSelection): CellRange => normalizeRange(anchor, focus)

/**
 * The anchor counts as the active cell, also when the selection has been extended.
 */
export const activeCell = ({ sheet, session: { anchor } }: Scene): WorksheetCell | undefined =>
  cellAt(sheet.cells, anchor.row, anchor.col)

export const isSameCell = (a: CellCoord, b: CellCoord): boolean => a.row === b.row && a.col === b.col

/**
 * Both ends belong to the range: rows 2 to 8 are 7 rows.
 */
export const heightOf = ({ startRow, endRow }: CellRange): number => endRow - startRow + 1

export const widthOf = ({ startCol, endCol }: CellRange): number => endCol - startCol + 1

export const wholeSheet = ({ rowCount, colCount }: OpenSheet): CellRange => ({
  startRow: 0,
  startCol: 0,
  endRow: rowCount - 1,
  endCol: colCount - 1,
})

/**
 * Looks at the height alone, so it expects a range that lies within the sheet.
 */
export const isWholeColumns = (sheet: OpenSheet, range: CellRange): boolean =>
  heightOf(range) >= sheet.rowCount

export const isWholeRows = (sheet: OpenSheet, range: CellRange): boolean => widthOf(range) >= sheet.colCount

/**
 * A sheet of 100 rows holds row 100 to 99, and a negative row to 0.
 */
export const holdToSheet = ({ rowCount, colCount }: OpenSheet, { row, col }: CellCoord): CellCoord => ({
  row: clamp(row, 0, rowCount - 1),
  col: clamp(col, 0, colCount - 1),
})

/** Free rows and columns that are added behind a cell written at the edge. */
const SPARE_ROWS = 20
/**
 * Writing to column index 26 of a sheet with 26 columns gives 26 + 1 + 4 = 31 columns; index 25
 * still fits and adds none.
 */
const SPARE_COLS = 4

/** The sheet with rows and columns enough to reach this cell, as far as a sheet can grow. */
export const growTo = (sheet: OpenSheet, { row, col }: CellCoord): OpenSheet => ({
  ...sheet,
  ...(row >= sheet.rowCount && { rowCount: Math.min(WORKSHEET_HARD_ROW_CAP, row + 1 + SPARE_ROWS) }),
  ...(col >= sheet.colCount && { colCount: Math.min(WORKSHEET_MAX_COL_COUNT, col + 1 + SPARE_COLS) }),
})

/**
 * Each corner is held by itself: a range that sticks out is cut at the edge, and one wholly
 * outside shrinks onto it.
 */
export const holdSelection = (sheet: OpenSheet, { anchor, focus }: CellSelection): CellSelection => ({
  anchor: holdToSheet(sheet, anchor),
  focus: holdToSheet(sheet, focus),
})

/** The range as it is written: "B3" for one cell, else "B3:D9". */
export const addressOf = (range: CellRange, sheetName?: string): string =>
  heightOf(range) === 1 && widthOf(range) === 1
    ? formatCellRef({ sheetName, row: range.startRow, col: range.startCol })
    : formatRangeRef({ ...range, sheetName })
