import type { TableViewPrefEntry } from '@/shared/data/tableViewPref'

export interface ProjectTableViewPref {
  connectionId: string
  /** In lower case. */
  tableFullName: string
  pref: TableViewPrefEntry
}
