export interface ColumnSort {
  /** The column's name. */
  id: string
  desc: boolean
}

export interface ColumnFilter {
  /** The column's name. */
  id: string
  /** As typed; blank text filters nothing. */
  value: string
}

/** What a result grid sorts and filters by, told to its host so that the SQL can do the same. */
export interface GridQueryTransform {
  /** First key first. */
  sorting: ColumnSort[]
  columnFilters: ColumnFilter[]
  globalFilter: string
  /** In display order. */
  visibleColumnNames: string[]
}
