/*
 * Writes a workbook to the path in the request, as CSV or as an Excel file, and reports how much
 * was written. CSV takes a single sheet and writes the shown values as text, whereas a workbook
 * can take them all and keeps formulas and styles. Both writers hand their content to
 * `replaceFile` and signal trouble by throwing, which `exportWorksheet` turns into a failed
 * result.
 */
import { formatCsvField } from '@/backend/exports/csvLines'
import { inBatches } from '@/backend/exports/inBatches'
import { replaceFile } from '@/backend/exports/replaceFile'
import { describeWorkbook } from '@/backend/exports/workbook/describeWorkbook'
import { writeZip } from '@/backend/exports/workbook/writeZip'
import { APP_BRANDING } from '@/shared/app/branding'
import { extractErrorMessage } from '@/shared/errorMessage'
import { cellAt } from '@/shared/worksheets/cellRows'
import { guardAgainstFormula } from '@/shared/worksheets/clipboard'
import { activeSheetOf, getSheetPopulatedBounds, openSheet } from '@/shared/worksheets/openWorkbook'
import type { WorkbookDocument } from '@/shared/worksheets/workbookDocument'
import {
  getCellDisplayScalar,
  getCellDisplayText,
  type WorksheetCell,
} from '@/shared/worksheets/worksheetCell'
import type { WorksheetExportRequest, WorksheetExportResult } from '@/shared/worksheets/worksheetExport'
import { toXlsxSheets } from './xlsxSheets'

interface Counts {
  sheetCount: number
  rowCount: number
  formulaCount: number
}

/**
 * The sheet named in the request goes before the one that the document has as active.
 */
const chosenSheet = (doc: WorkbookDocument, { activeSheetId = doc.activeSheetId }: WorksheetExportRequest) =>
  activeSheetOf({ sheets: doc.sheets, activeSheetId })

/**
 * Only texts are guarded. A number such as -5 also begins with a sign, but an apostrophe would
 * turn it into text.
 */
const csvText = (cell: WorksheetCell | undefined, isGuarded: boolean): string => {
  const scalar = getCellDisplayScalar(cell)
  return scalar.kind === 'string' && isGuarded ? guardAgainstFormula(scalar.value) : getCellDisplayText(cell)
}

/** From A1 on, so that every value keeps its row and column. */
const exportWorksheetToCsv = async (
  doc: WorkbookDocument,
  request: WorksheetExportRequest,
): Promise<Counts> => {
  const chosen = chosenSheet(doc, request)
  if (!chosen) throw new Error('Workbook contains no sheet to export.')
  const sheet = openSheet(chosen)
  // An empty sheet has no bounds. With -1 the loop yields no line and the row count comes to 0,
  // while the file is still written.
  const { endRow = -1, endCol = -1 } = getSheetPopulatedBounds(sheet) ?? {}
  // The guard is off only for an explicit false; a request that doesn't mention it is guarded.
  const isGuarded = request.sanitizeCsvFormulas !== false
  // A generator, so a line is made only when the batching asks for it.
  const lines = function* () {
    for (let row = 0; row <= endRow; row++) {
      const texts = Array.from({ length: endCol + 1 }, (_, col) =>
        csvText(cellAt(sheet.cells, row, col), isGuarded),
      )
      yield `${texts.map(formatCsvField).join(',')}\r\n`
    }
  }
  await replaceFile(request.outputPath, async (file) => {
    // Each batch is awaited before the next, which keeps the lines in order.
    for (const batch of inBatches(lines())) await file.appendFile(batch)
  })
  return { sheetCount: 1, rowCount: endRow + 1, formulaCount: 0 }
}

const exportWorksheetToXlsx = async (
  doc: WorkbookDocument,
  request: WorksheetExportRequest,
): Promise<Counts> => {
  const { scope, targetProfile = 'excel', outputPath } = request
  const chosen = doc.sheets.filter((sheet) => scope !== 'active_sheet' || sheet === chosenSheet(doc, request))
  if (chosen.length === 0) throw new Error('Workbook contains no sheets to export.')
  // All sheets go along with the chosen ones, because a formula may refer to a sheet that isn't
  // exported and then has to be written as its result.
  const { sheets, rowCount, formulaCount } = toXlsxSheets(doc.sheets, chosen, targetProfile)
  const files = describeWorkbook(sheets, {
    creator: APP_BRANDING.productName,
    created: new Date().toISOString(),
    recalculatesOnLoad: true,
  })
  await replaceFile(outputPath, (file) => writeZip(file, files))
  return { sheetCount: sheets.length, rowCount, formulaCount }
}

/** Writes the file. */
export const exportWorksheet = async (
  doc: WorkbookDocument,
  request: WorksheetExportRequest,
): Promise<WorksheetExportResult> => {
  try {
    const write = request.format === 'csv' ? exportWorksheetToCsv : exportWorksheetToXlsx
    // The await has to stand inside the try: a promise returned as it is would carry its rejection
    // past the catch.
    return { ok: true, filePath: request.outputPath, ...(await write(doc, request)) }
  } catch (error) {
    return { ok: false, error: extractErrorMessage(error) }
  }
}
