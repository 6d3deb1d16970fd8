import type { TableSortSpec } from './tableSort'

export interface TablePreviewRequest {
  connectionId: string
  /** Empty when the source has no schemas. */
  schema: string
  tableName: string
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
