import type { Failure } from '@/shared/outcome'

export type WorksheetExportFormat = 'xlsx' | 'csv'

/** Decides how function names are written. */
export type WorksheetExportTarget = 'excel' | 'apple_numbers' | 'google_sheets' | 'csv'

export interface WorksheetExportRequest {
  format: WorksheetExportFormat
  targetProfile: WorksheetExportTarget
  /** A CSV file always holds one sheet. */
  scope: 'all_sheets' | 'active_sheet'
  /** Absent: the document's own active sheet. */
  activeSheetId?: string
  outputPath: string
  openAfterExport: boolean
  /** Wins over `openAfterExport`. */
  openInNumbers: boolean
  /** CSV only: guards against text that a spreadsheet would run as a formula. On unless false. */
  sanitizeCsvFormulas?: boolean
}

export type WorksheetExportResult =
  | {
      ok: true
      filePath: string
      sheetCount: number
      rowCount: number
      formulaCount: number
      /** Present when the file was to be opened: whether that worked. */
      openedExternalApp?: boolean
    }
  | Failure

export interface WorksheetEcosystemInfo {
  /** As the runtime names it: "darwin", "win32", "linux". */
  platform: string
  hasAppleNumbers: boolean
}
