import type { ColumnFormat } from '@/shared/columns/columnFormat'
import type { NumberFormat } from './cellFormat'
import type { CellRange } from './cellRange'
import type { WorksheetQuerySource, WorksheetTableSource } from './worksheetSource'

export interface SourceColumnMeta {
  name: string
  /** Empty when the source did not tell. */
  sqlType: string
  inferredFormat: NumberFormat
  /** How its texts are read as numbers or days; absent when they are just texts. */
  textFormat?: ColumnFormat
  /** Counted from the block's first column. */
  colOffset: number
  /** The source has no such column any more; the sheet still shows its last values. */
  isMissing?: boolean
}

/** The block of a sheet that holds rows of a data source, its header row included, and where they came from. */
export type SourceRangeBinding = CellRange & {
  id: string
  connectionId: string
  connectionName: string
  sourceLabel: string
  hasHeaderRow: boolean
  columns: SourceColumnMeta[]
  /** Without the header row. */
  rowCount: number
  /** The source held more rows than the block. */
  truncated: boolean
  totalAvailableRows?: number
  capturedAt: string
} & (WorksheetTableSource | WorksheetQuerySource)
