import type { RowValues } from '@/shared/data/cellValue'
import type { ExportColumn } from './resultsExport'

/** The data of a visual as one plain table. */
export interface FlatExportDataset {
  columns: ExportColumn[]
  rows: RowValues[]
}
