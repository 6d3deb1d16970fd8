import type { ColumnFilter, ColumnSort } from '@/shared/grid/gridQueryTransform'

/** What a result grid tells its host, to be restored when it shows the same columns again. */
export interface ResultsGridViewState {
  columnSignature: string
  globalFilter: string
  columnFilters: ColumnFilter[]
  showColumnFilters: boolean
  /** First key first. */
  sorting: ColumnSort[]
  /** A column without an entry is visible. */
  columnVisibility: Record<string, boolean>
}
