/*
 * Builds a small sample of an export in memory and scales its length up to the expected number of
 * rows. Columns are resolved first, then the sample is made by the same line and statement
 * builders that write the real CSV and SQL files. A workbook has no text of its own, so its
 * preview is shown as CSV lines.
 */
import type { ResultsExportPreview, ResultsExportPreviewRequest } from '@/shared/exports/resultsExport'
import { buildCsvLines } from './csvLines'
import { resolveColumns } from './resolveColumns'
import { buildSqlStatements } from './sqlStatements'

const PREVIEW_ROWS = 3

/** The first rows as the file will show them, and from their length a guess at its size. */
export const getExportPreview = (request: ResultsExportPreviewRequest): ResultsExportPreview => {
  const { rows, format, filename } = request
  const columns = resolveColumns(request.columns, rows)
  const previewRows = rows.slice(0, PREVIEW_ROWS)
  // The total may lag behind the rows at hand, and the count must not be lower than what is there.
  const rowCount = Math.max(request.totalRowCount, rows.length)

  // Average bytes of a sampled row times the row count: 16 bytes over three rows make 21.3 for
  // four. An empty sample would divide by zero, so a fixed size per column is used instead.
  const estimate = (sample: string, emptyColumnBytes: number) =>
    rowCount *
    (previewRows.length ? Buffer.byteLength(sample) / previewRows.length : emptyColumnBytes * columns.length)

  const describe = (): { previewText: string; bytes: number } => {
    if (format === 'json') {
      const previewText = JSON.stringify(previewRows, null, 2)
      return { previewText, bytes: 4 + estimate(previewText, 24) }
    }
    if (format === 'sql') {
      const previewText = [...buildSqlStatements(request, columns, previewRows)].join('\n')
      return { previewText, bytes: estimate(previewText, 28) }
    }
    // The first line is the names, which are written once, so they are kept out of the average per
    // row.
    const [header = '', ...lines] = buildCsvLines(
      columns.map(({ name }) => name),
      previewRows,
    )
    const previewText = [header, ...lines].join('\n')
    // The shown text has bare line feeds, but the CSV file ends its lines with two bytes, so the
    // sample is joined again for measuring.
    const bytes =
      format === 'csv'
        ? Buffer.byteLength(header) + 2 + estimate(lines.join('\r\n'), 12)
        : 4600 + estimate(lines.join('\n'), 14) * 0.45
    return { previewText, bytes }
  }

  const { previewText, bytes } = describe()
  return {
    filename,
    rowCount,
    columnCount: columns.length,
    estimatedBytes: Math.max(0, Math.round(bytes)),
    previewRows,
    previewText,
  }
}
