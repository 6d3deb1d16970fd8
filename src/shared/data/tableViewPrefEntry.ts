import type { TableSortSpec } from './tableSort'

/** How the user wants a table to open. */
export interface TableViewPrefEntry {
  sortBy: TableSortSpec[]
  limit?: number
  savedAt: string
}
