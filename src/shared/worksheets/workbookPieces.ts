import type { WorkbookDocument, WorksheetSheet } from './workbookDocument'

/** The first piece is the workbook without its cells. The others bring the cells, some at a time. */
export type WorkbookPiece =
  { workbook: WorkbookDocument } | ({ sheetIndex: number } & Pick<WorksheetSheet, 'cells'>)

const CELLS_IN_PIECE = 2000

/** Splits a workbook for the page, which would freeze while it reads a large one at once. */
export function* splitWorkbook(workbook: WorkbookDocument): Generator<WorkbookPiece> {
  yield { workbook: { ...workbook, sheets: workbook.sheets.map((sheet) => ({ ...sheet, cells: {} })) } }
  for (const [sheetIndex, sheet] of workbook.sheets.entries()) {
    let cells: WorksheetSheet['cells'] = {}
    let count = 0
    for (const key in sheet.cells) {
      const cell = sheet.cells[key]
      if (cell) cells[key] = cell
      if (++count % CELLS_IN_PIECE > 0) continue
      yield { sheetIndex, cells }
      cells = {}
    }
    yield { sheetIndex, cells }
  }
}
