import type { RowValues } from '@/shared/data/cellValue'
import type { TableSortSpec } from '@/shared/data/tableSort'
import type { ShownPart } from '@/shared/worksheets/worksheetSource'

/** Rows on screen that become a new worksheet, and where they came from. */
export interface GridSnapshotPayload extends ShownPart {
  columns: { name: string; dataType?: string }[]
  rows: RowValues[]
  sourceKind: 'table' | 'sql' | 'brackwell'
  sourceLabel: string
  name?: string
  sheetName?: string
  schema?: string
  tableName?: string
  /** As the table's rows are sorted. */
  sortBy?: TableSortSpec[]
  sql?: string
  savedQueryId?: string
  truncated?: boolean
  totalAvailableRows?: number
  /** The active connection when absent. */
  connectionId?: string
  connectionName?: string
}
