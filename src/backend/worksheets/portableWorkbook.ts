/*
 * Prepares a workbook for a project file, with or without the data pulled from its sources.
 * Without it, each sheet is rebuilt cell by cell and its binding is reset to match, while the
 * given workbook stays unchanged.
 */
import { parseCellKey } from '@/shared/worksheets/cellRange'
import { EMPTY } from '@/shared/worksheets/cellScalar'
import type { WorkbookDocument, WorksheetSheet } from '@/shared/worksheets/workbookDocument'

const stripSheetSourceSnapshots = (sheet: WorksheetSheet): WorksheetSheet => {
  const { sourceBinding } = sheet
  // Row -1 matches no cell, so without a header row no source cell is spared.
  const headerRow = sourceBinding?.hasHeaderRow ? sourceBinding.startRow : -1
  const cells: WorksheetSheet['cells'] = {}
  for (const [key, cell] of Object.entries(sheet.cells)) {
    const { formula, format = {}, isSourceCell } = cell
    // Formulas come first and lose only their result. Typed cells and the header row are kept
    // whole; other source cells keep just their format, or vanish if they have none.
    if (formula) cells[key] = { ...cell, formula: { raw: formula.raw, cached: EMPTY } }
    else if (!isSourceCell || parseCellKey(key)?.row === headerRow) cells[key] = cell
    else if (Object.keys(format).length > 0) cells[key] = { format, isSourceCell }
  }
  if (!sourceBinding) return { ...sheet, cells }
  // The binding must not go on claiming rows that were just removed.
  const emptied = {
    rowCount: 0,
    endRow: sourceBinding.startRow,
    truncated: false,
    totalAvailableRows: undefined,
  }
  return { ...sheet, cells, sourceBinding: { ...sourceBinding, ...emptied } }
}

/** Without the rows pulled from its sources, and without the results of formulas, which would tell of them. */
const stripWorksheetSourceSnapshots = (workbook: WorkbookDocument): WorkbookDocument => ({
  ...workbook,
  sheets: workbook.sheets.map(stripSheetSourceSnapshots),
})

/** A saved workbook as it stands in a project file. */
export const toPortable = (workbook: WorkbookDocument, withSnapshots: boolean): WorkbookDocument => ({
  ...(withSnapshots ? workbook : stripWorksheetSourceSnapshots(workbook)),
  isDraft: false,
})
