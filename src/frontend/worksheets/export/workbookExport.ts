/*
 * Does the work behind the export dialog: it names the file, previews a sheet, estimates the size,
 * copies a sheet to the clipboard and has the workbook written. Format and scope both follow from
 * the target, so the dialog and the request use the same rules. The file itself is produced by the
 * back end, which gets the serialized workbook and a request. The copy and the export catch their
 * failures and show them as toasts, so callers need no catch.
 */
import { reportFailure, showToast } from '@/frontend/shell/toasts'
import { workbench } from '@/frontend/shell/workbench'
import { shortcutText } from '@/frontend/ui/shortcut'
import { serializeWorkbook } from '@/frontend/worksheets/serializeWorkbook'
import { countOf } from '@/shared/counts'
import { cellAt, eachCell } from '@/shared/worksheets/cellRows'
import { serializeRangeForClipboard } from '@/shared/worksheets/clipboard'
import { getSheetPopulatedBounds, type OpenSheet, type OpenWorkbook } from '@/shared/worksheets/openWorkbook'
import { getCellDisplayText } from '@/shared/worksheets/worksheetCell'
import type {
  WorksheetExportFormat,
  WorksheetExportRequest,
  WorksheetExportTarget,
} from '@/shared/worksheets/worksheetExport'

export interface ExportChoices {
  target: WorksheetExportTarget
  /** For a workbook file. A CSV export ignores it, but keeps the choice. */
  scope: WorksheetExportRequest['scope']
  /**
   * Counts unless the export goes to Numbers, where opensInNumbers is read instead. Both are kept,
   * so changing the target loses neither.
   */
  opensFile: boolean
  opensInNumbers: boolean
  sanitizesCsv: boolean
  showsDetails: boolean
}

/**
 * More rows are searched than shown, so a column can be marked for a formula that the preview
 * itself doesn't reach.
 */
const PREVIEW = { columns: 5, rows: 3, rowsSearchedForFormulas: 15 }
const BYTES_PER_CELL = { xlsx: 68, csv: 24 }

export const formatOf = (target: WorksheetExportTarget): WorksheetExportFormat =>
  target === 'csv' ? 'csv' : 'xlsx'

export const effectiveScope = ({ target, scope }: ExportChoices): ExportChoices['scope'] =>
  target === 'csv' ? 'active_sheet' : scope

export const proposedFilename = (
  workbookName: string,
  format: WorksheetExportFormat,
  now = new Date(),
): string => {
  // The order matters: the draft ending is cut while its spaces and dash still exist, since the
  // next step turns them into underscores. \w knows only ASCII letters, so a name without any of
  // them, digits or hyphens shrinks to nothing and "Worksheet" takes its place.
  const base = workbookName
    .replace(/\s+—\s+Draft$/, '')
    .replace(/[^\w-]+/g, '_')
    .replace(/^_+|_+$/g, '')
  return `${base || 'Worksheet'}_${now.toISOString().slice(0, 10)}.${format}`
}

/** The first populated row counts as the header. */
export const previewOf = (sheet: OpenSheet): { titles: string[]; rows: string[][]; rowCount: number } => {
  const bounds = getSheetPopulatedBounds(sheet)
  if (!bounds) return { titles: [], rows: [], rowCount: 0 }
  const { startRow, startCol, endRow, endCol } = bounds
  const cols = Array.from(
    { length: Math.min(PREVIEW.columns, endCol - startCol + 1) },
    (_, index) => startCol + index,
  )
  // Starts below the header. With a single populated row endRow equals startRow and the list is
  // empty.
  const rowsBelow = (most: number) =>
    Array.from({ length: Math.min(most, endRow - startRow) }, (_, index) => startRow + 1 + index)
  const textAt = (row: number, col: number) => getCellDisplayText(cellAt(sheet.cells, row, col))
  const titles = cols.map((col) => {
    const hasFormulas = rowsBelow(PREVIEW.rowsSearchedForFormulas).some(
      (row) => cellAt(sheet.cells, row, col)?.formula,
    )
    return (textAt(startRow, col) || `Col ${col + 1}`) + (hasFormulas ? ' (fx)' : '')
  })
  const rows = rowsBelow(PREVIEW.rows).map((row) => cols.map((col) => textAt(row, col) || '—'))
  return { titles, rows, rowCount: endRow - startRow }
}

export const estimateBytes = (
  sheets: readonly OpenSheet[],
  shown: OpenSheet,
  format: WorksheetExportFormat,
): number => {
  if (!getSheetPopulatedBounds(shown)) return 2048
  let cellCount = 0
  for (const { cells } of sheets) eachCell(cells, () => cellCount++)
  // At 68 bytes a cell, 100 cells of an .xlsx give 6,800. Ten cells give 680, which is raised to
  // 4,096.
  return Math.max(4096, cellCount * BYTES_PER_CELL[format])
}

export const handleCopyForGoogleSheets = async (sheet: OpenSheet): Promise<void> => {
  try {
    const { html, tsv, rowCount, truncated } = serializeRangeForClipboard(sheet)
    const reply = await workbench.worksheets.copyClipboard({ html, tsv })
    // A refusal comes as an ordinary reply. Throwing it brings it to the same catch as a call that
    // failed.
    if (!reply.ok) throw new Error(reply.error)
    const more = truncated ? '\nThe sheet has more rows. Export it to a file to get all.' : ''
    showToast(
      `Copied ${rowCount.toLocaleString()} rows with live formulas — paste into Google Sheets (${shortcutText('CmdOrCtrl+V')})${more}`,
      'success',
    )
  } catch (error) {
    reportFailure(error, 'Failed to copy to clipboard')
  }
}

/** Asks for a path, writes the file and tells the user the result. Returns whether it was written. */
export const exportWorkbook = async (
  workbook: OpenWorkbook,
  choices: ExportChoices,
  { filename, goesToNumbers }: { filename: string; goesToNumbers: boolean },
): Promise<boolean> => {
  try {
    const format = formatOf(choices.target)
    const outputPath = await workbench.worksheets.pickExportPath(filename, format)
    // Without a path nothing is written, and no toast is shown.
    if (!outputPath) return false
    const openInNumbers = goesToNumbers && choices.opensInNumbers
    // Serialized only once there is a path, so a cancelled export skips that work.
    const reply = await workbench.worksheets.export(await serializeWorkbook(workbook), {
      format,
      targetProfile: choices.target,
      scope: effectiveScope(choices),
      outputPath,
      openAfterExport: !goesToNumbers && choices.opensFile,
      openInNumbers,
      sanitizeCsvFormulas: format === 'csv' ? choices.sanitizesCsv : undefined,
    })
    if (!reply.ok) throw new Error(reply.error)
    // Splits at both kinds of slash, so paths of Windows and of other systems work:
    // /home/final.xlsx gives final.xlsx.
    const written = reply.filePath.split(/[\\/]/).at(-1)
    showToast(
      openInNumbers && reply.openedExternalApp
        ? `Exported and opened ${written} in Apple Numbers`
        : `Exported ${written} (${countOf(reply.sheetCount, 'sheet')})`,
      'success',
    )
    return true
  } catch (error) {
    reportFailure(error, 'Workbook export failed')
    return false
  }
}
