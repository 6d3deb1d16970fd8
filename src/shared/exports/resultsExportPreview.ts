import type { RowValues } from '@/shared/data/cellValue'
import type { ExportColumn, ResultsExportFormat } from './resultsExport'

export interface ResultsExportPreviewRequest {
  rows: RowValues[]
  columns: ExportColumn[]
  format: ResultsExportFormat
  /** The rows that the export will write. */
  totalRowCount: number
  filename: string
  tableName?: string
}

export interface ResultsExportPreview {
  filename: string
  rowCount: number
  columnCount: number
  estimatedBytes: number
  previewRows: RowValues[]
  /** The same rows in the chosen format. */
  previewText: string
}
