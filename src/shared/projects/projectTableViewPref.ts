import type { TableSortSpec } from '@/shared/data/tableSort'

/** How the user wants a table to open. */
export interface TableViewPrefEntry {
  sortBy: TableSortSpec[]
  limit?: number
  savedAt: string
}

export interface ProjectTableViewPref {
  connectionId: string
  /** In lower case. */
  tableFullName: string
  pref: TableViewPrefEntry
}
