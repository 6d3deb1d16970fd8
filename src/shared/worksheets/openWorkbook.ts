import type { CellRange } from './cellRange'
import { type CellRows, cellsFromKeyed, cellsToKeyed, NO_CELLS, populatedBounds } from './cellRows'
import { WORKSHEET_DEFAULT_COL_COUNT, WORKSHEET_DEFAULT_ROW_COUNT } from './limits'
import type { WorkbookDocument, WorksheetSheet } from './workbookDocument'

/** A sheet as it is edited and calculated. It is never changed in place. */
export interface OpenSheet extends Omit<WorksheetSheet, 'cells'> {
  cells: CellRows
}

export interface OpenWorkbook extends Omit<WorkbookDocument, 'sheets'> {
  sheets: readonly OpenSheet[]
}

export const openSheet = (sheet: WorksheetSheet): OpenSheet => ({
  ...sheet,
  cells: cellsFromKeyed(sheet.cells),
})

export const openWorkbook = (doc: WorkbookDocument): OpenWorkbook => ({
  ...doc,
  sheets: doc.sheets.map(openSheet),
})

/** The form of files and of the bridge. It takes a walk over all cells. */
export const toWorkbookDocument = (workbook: OpenWorkbook): WorkbookDocument => ({
  ...workbook,
  sheets: workbook.sheets.map((sheet) => ({ ...sheet, cells: cellsToKeyed(sheet.cells) })),
})

export const blankSheet = (id: string, name: string): OpenSheet => ({
  id,
  name,
  rowCount: WORKSHEET_DEFAULT_ROW_COUNT,
  colCount: WORKSHEET_DEFAULT_COL_COUNT,
  frozenRows: 0,
  frozenCols: 0,
  colWidths: {},
  cells: NO_CELLS,
})

/** The first sheet stands in for an active one that is gone. */
export const activeSheetOf = <Sheet extends { id: string }>(workbook: {
  activeSheetId: string
  sheets: readonly Sheet[]
}): Sheet | undefined => workbook.sheets.find(({ id }) => id === workbook.activeSheetId) ?? workbook.sheets[0]

/** The workbook with this sheet in place of the one that has its id. */
export const withSheet = (workbook: OpenWorkbook, sheet: OpenSheet): OpenWorkbook => ({
  ...workbook,
  sheets: workbook.sheets.map((other) => (other.id === sheet.id ? sheet : other)),
})

export const getSheetPopulatedBounds = (sheet: OpenSheet): Readonly<CellRange> | undefined =>
  populatedBounds(sheet.cells)

/** The same workbook when `change` gives every sheet back as it was. */
export const mapSheets = (
  workbook: OpenWorkbook,
  change: (sheet: OpenSheet, index: number) => OpenSheet,
): OpenWorkbook => {
  const sheets = workbook.sheets.map(change)
  return sheets.every((sheet, index) => sheet === workbook.sheets[index]) ? workbook : { ...workbook, sheets }
}
