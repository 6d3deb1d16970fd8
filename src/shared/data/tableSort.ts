export type SortDirection = 'ASC' | 'DESC'

/** One sort key; a sort is a list of them, first key first. */
export interface TableSortSpec {
  column: string
  direction: SortDirection
}
