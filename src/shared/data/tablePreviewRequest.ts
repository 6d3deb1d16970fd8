import type { TableRef } from './tableRef'
import type { TableSortSpec } from './tableSort'

export interface TablePreviewRequest extends TableRef {
  /** Rows on a page: 500 when absent, 0 for every row. */
  limit?: number
  /** Counts from 1. */
  page?: number
  sortBy?: TableSortSpec[]
  /** Lets the preview be cancelled. */
  queryId?: string
  /** 30,000 when absent. */
  timeoutMs?: number
}
