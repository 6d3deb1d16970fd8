import type { RowValues } from '@/shared/data/cellValue'
import type { ResultColumn } from '@/shared/data/queryResult'
import type { Failure } from '@/shared/outcome'

export type ResultsExportFormat = 'csv' | 'json' | 'sql' | 'xlsx'

/** The rows at hand, or all that the query gives when it runs again. */
export type ResultsExportScope = 'current_page' | 'full_query'

/** A result's column, or one that a visual made up. */
export type ExportColumn = Pick<ResultColumn, 'name' | 'dataType'> & Partial<Pick<ResultColumn, 'nullable'>>

/** The most rows that an export of the full query writes. */
export const MAX_EXPORT_ROWS = 1_000_000

/** Where the statements of an SQL script put the rows. */
export interface InsertTarget {
  /** Present when the rows come from a table in a schema. */
  tableSchema?: string
  tableName?: string
  /** The database refuses a value for them. */
  computedColumns?: string[]
  /** As the catalog has it for a column. */
  hasAlwaysIdentity?: boolean
}

export interface ResultsExportRequest extends InsertTarget {
  connectionId: string
  /** Without it the full query can't run, and `rows` are written. */
  sql?: string
  /** Which of the text's results the rows are; the first unless given. */
  resultSetIndex?: number
  /** As the result at hand has it. */
  ownSession?: string
  rows?: RowValues[]
  /** Absent or empty: taken from the rows. */
  columns?: ExportColumn[]
  format: ResultsExportFormat
  scope: ResultsExportScope
  filePath: string
  sheetName?: string
  /** CSV only: guards against text that a spreadsheet would run as a formula. */
  sanitizeCsvFormulas?: boolean
  /** On unless false, as the next two. */
  includeHeaders?: boolean
  autoFitColumns?: boolean
  freezeHeaderRow?: boolean
  openAfterExport?: boolean
}

export type ResultsExportResult =
  | {
      ok: true
      filePath: string
      rowsExported: number
      bytesWritten: number
      /** The query has more rows than were written. */
      isIncomplete?: true
      /** The number of texts that were cut because a workbook's cell can't hold them. */
      shortenedCells?: number
    }
  | (Failure & { filePath: string; rowsExported: 0; bytesWritten: 0 })

export interface ResultsExportPreviewRequest extends InsertTarget {
  rows: RowValues[]
  columns: ExportColumn[]
  format: ResultsExportFormat
  /** The rows that the export will write. */
  totalRowCount: number
  filename: string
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
