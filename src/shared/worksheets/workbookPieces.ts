import type { WorkbookDocument, WorksheetSheet } from './workbookDocument'

/** The first piece is the workbook without its cells. The others bring the cells, some at a time. */
export type WorkbookPiece =
  { workbook: WorkbookDocument } | ({ sheetIndex: number } & Pick<WorksheetSheet, 'cells'>)

const CELLS_IN_PIECE = 2000

/** Splits a workbook for the page, which would freeze while it reads a large one at once. */
export function* splitWorkbook(workbook: WorkbookDocument): Generator<WorkbookPiece> {
  yield { workbook: { ...workbook, sheets: workbook.sheets.map((sheet) => ({ ...sheet, cells: {} })) } }
  for (const [sheetIndex, sheet] of workbook.sheets.entries()) {
    const cells = Object.entries(sheet.cells)
    for (let start = 0; start < cells.length; start += CELLS_IN_PIECE)
      yield { sheetIndex, cells: Object.fromEntries(cells.slice(start, start + CELLS_IN_PIECE)) }
  }
}
