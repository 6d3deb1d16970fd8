/*
 * Ties one table's view preferences to its connection within a project.
 */
import type { TableViewPrefEntry } from '@/shared/data/tableViewPrefEntry'

export interface ProjectTableViewPref {
  connectionId: string
  /** In lower case. */
  tableFullName: string
  pref: TableViewPrefEntry
}
