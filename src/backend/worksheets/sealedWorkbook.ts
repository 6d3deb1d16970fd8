import type { WorkbookDocument, WorksheetSheet } from '@/shared/worksheets/workbookDocument'
import type { Written } from '@/shared/writtenJson'
import { encodeJson, readWritten } from './readWritten'

interface SealedSheet extends Omit<WorksheetSheet, 'cells'> {
  cells: Written<WorksheetSheet['cells']>
}

/** A workbook whose cells the program passes on unread, since it would halt while it takes in a large one. */
export interface SealedWorkbook extends Omit<WorkbookDocument, 'sheets'> {
  sheets: SealedSheet[]
}

export const seal = (workbook: WorkbookDocument): SealedWorkbook => ({
  ...workbook,
  sheets: workbook.sheets.map((sheet) => ({ ...sheet, cells: [encodeJson(sheet.cells)] })),
})

export const unseal = (workbook: SealedWorkbook): WorkbookDocument => ({
  ...workbook,
  sheets: workbook.sheets.map((sheet) => ({ ...sheet, cells: readWritten(sheet.cells) })),
})
