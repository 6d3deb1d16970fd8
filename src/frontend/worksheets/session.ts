import { writeNumber } from '@/shared/typedValues'
import { isFormulaText, parseRawInputToScalar } from '@/shared/worksheets/cellInput'
import type { CellCoord, CellRange } from '@/shared/worksheets/cellRange'
import { type CellRows, cellAt } from '@/shared/worksheets/cellRows'
import { type CellScalar, isSameScalar, textScalar } from '@/shared/worksheets/cellScalar'
import type { OpenWorkbook } from '@/shared/worksheets/openWorkbook'
import { getCellDisplayScalar, type WorksheetCell } from '@/shared/worksheets/worksheetCell'

/** The reference that is being pointed at. Its corners keep the order in which they were pointed. */
export interface FormulaPointState {
  sheetId: string
  anchor: CellCoord
  focus: CellCoord
  /** Where its text stands in the draft; the end is not included. */
  span: { start: number; end: number }
}

/** An edit belongs to one cell of one sheet, also while another sheet is shown. */
export interface CellEditState {
  draftText: string
  source: 'cell' | 'formulaBar'
  editSheetId: string
  editCoord: CellCoord
  cursorStart: number
  cursorEnd: number
  pointState: FormulaPointState | null
  /** The arrow keys move the caret, even where they could point at cells. */
  manualCaretMode: boolean
  /** Rises when the store has moved the caret, so that the text field follows. */
  programmaticRev: number
}

export interface CellSelection {
  /** The active cell, where the selection began. */
  anchor: CellCoord
  /** The corner that moves. */
  focus: CellCoord
}

/** Sheets are never changed in place, so a snapshot copies nothing. */
export interface UndoSnapshot extends CellSelection, Pick<OpenWorkbook, 'sheets' | 'activeSheetId'> {
  label: string
}

export interface WorksheetSession extends CellSelection {
  /** Identifies this opening of the workbook, for late replies and for data kept outside the state. */
  opening: object
  editing: CellEditState | null
  /** Oldest first. */
  undoStack: UndoSnapshot[]
  redoStack: UndoSnapshot[]
  marquee: { copySheetId: string; copyRange: CellRange } | null
  /** Each new list makes the grid scroll to its cells, one after the other. */
  sought: readonly CellCoord[]
  sourceLocked: boolean
  isFormulaPickerOpen: boolean
  /** The id of the sheet whose source rows are on their way. */
  refreshing: string | null
}

export const selectionAt = (cell: CellCoord): CellSelection => ({ anchor: cell, focus: cell })

export const selectionOver = ({ startRow, startCol, endRow, endCol }: CellRange): CellSelection => ({
  anchor: { row: startRow, col: startCol },
  focus: { row: endRow, col: endCol },
})

export const createDefaultSession = (cell: CellCoord = { row: 0, col: 0 }): WorksheetSession => ({
  ...selectionAt(cell),
  opening: {},
  editing: null,
  undoStack: [],
  redoStack: [],
  marquee: null,
  sought: [],
  sourceLocked: false,
  isFormulaPickerOpen: false,
  refreshing: null,
})

/** Whether typing the text gives it back: "02134" would become a number, and "=1+1" a formula. */
const isReadBack = (text: string): boolean =>
  text === '' || (!isFormulaText(text) && isSameScalar(parseRawInputToScalar(text).scalar, textScalar(text)))

const editableScalarText = (scalar: CellScalar): string => {
  switch (scalar.kind) {
    case 'empty':
      return ''
    case 'number':
      return writeNumber(scalar.value)
    case 'string':
      return isReadBack(scalar.value) ? scalar.value : `'${scalar.value}`
    case 'boolean':
      return scalar.value ? 'TRUE' : 'FALSE'
    case 'date':
      return scalar.iso
    case 'error':
      return scalar.code
  }
}

/** An edit starts from the stored value, not its formatted text, so that committing it changes nothing. */
export const getEditableCellText = (cell: WorksheetCell | undefined): string =>
  cell?.formula?.raw ?? editableScalarText(getCellDisplayScalar(cell))

/** Whether the edit would change its cell. */
export const hasTypedChanges = (workbook: OpenWorkbook, editing: CellEditState): boolean => {
  const { editSheetId, editCoord, draftText } = editing
  const sheet = workbook.sheets.find(({ id }) => id === editSheetId)
  return (
    sheet !== undefined &&
    draftText !== getEditableCellText(cellAt(sheet.cells, editCoord.row, editCoord.col))
  )
}

/** The cells last copied or cut, from whichever workbook. */
export interface WorksheetInternalClipboard {
  workbookId: string
  sourceSheetId: string
  range: CellRange
  /** The whole sheet as it was then. */
  cells: CellRows
  isCut: boolean
  /** Whole columns or rows were shortened to the data: such a length is no pattern to repeat. */
  trimmed: { rows: boolean; cols: boolean }
  /** The text in the system's clipboard. Absent while it is being written, and if that failed. */
  writtenText?: string
}
