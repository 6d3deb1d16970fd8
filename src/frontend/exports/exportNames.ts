import type { ResultsExportFormat } from '@/shared/exports/resultsExport'

/** Leaves room for the suffix within the 31 characters that a sheet name may have. */
const SHEET_NAME_LENGTH = 24

/** What the sheet and the file are called until the user names them. */
export const defaultExportNames = (
  tableName: string | undefined,
  format: ResultsExportFormat,
  now = new Date(),
) => {
  const cleanName = (tableName ?? 'query_result').replace(/[^A-Za-z0-9_]/g, '_')
  return {
    sheetName: `${cleanName.slice(0, SHEET_NAME_LENGTH)}_Export`,
    filename: `${cleanName}_${now.toISOString().slice(0, 10)}.${format}`,
  }
}
