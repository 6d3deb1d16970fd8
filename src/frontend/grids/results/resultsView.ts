/*
 * Holds the rules for a grid's view state as pure functions, which return new arrays and leave
 * their input as it was. A view carries the signature of its columns, and startingView takes it up
 * again only where that signature matches. The filter helpers separate what is stored from what
 * counts: blanks may stay in a filter, but they don't make it active.
 */
import type { ResultsGridViewState } from '@/frontend/state/workbench/sql/resultsGridViewState'
import type { ColumnFilter, ColumnSort, GridQueryTransform } from '@/shared/grid/gridQueryTransform'

interface Named {
  name: string
}

/** Two results with the same one have the same columns. */
export const columnSignature = (columns: readonly Named[]): string =>
  columns.map(({ name }) => name).join('\u0001')

export const emptyView = (signature: string): ResultsGridViewState => ({
  columnSignature: signature,
  globalFilter: '',
  columnFilters: [],
  showColumnFilters: false,
  sorting: [],
  columnVisibility: {},
})

/** What a grid begins with: a view kept from other columns means nothing to it. */
export const startingView = (
  signature: string,
  kept: ResultsGridViewState | undefined,
): ResultsGridViewState => (kept?.columnSignature === signature ? kept : emptyView(signature))

/**
 * Only an explicit false hides a column, so one without an entry is shown.
 */
export const visibleColumnsOf = <Column extends Named>(
  columns: readonly Column[],
  { columnVisibility }: Pick<ResultsGridViewState, 'columnVisibility'>,
): Column[] => columns.filter(({ name }) => columnVisibility[name] !== false)

/** Ascending, descending, then not at all. With `multi` the other keys stay. */
export const toggleSort = (sorting: readonly ColumnSort[], id: string, multi: boolean): ColumnSort[] => {
  const known = sorting.find((key) => key.id === id)
  // A plain click among several keys starts afresh: "a b" with a click on b becomes b ascending,
  // even if b was a key before.
  if (!known || (!multi && sorting.length > 1)) return [...(multi ? sorting : []), { id, desc: false }]
  // A key that turns descending keeps its place, and with it its rank: "a b" with Shift on a
  // becomes "-a b".
  return known.desc
    ? sorting.filter((key) => key !== known)
    : sorting.map((key) => (key === known ? { id, desc: true } : key))
}

export const filterTextOf = (filters: readonly ColumnFilter[], id: string): string =>
  filters.find((filter) => filter.id === id)?.value ?? ''

export const withColumnFilter = (
  filters: readonly ColumnFilter[],
  id: string,
  value: string,
): ColumnFilter[] => {
  // The changed filter moves to the end, so there is at most one for each column.
  const others = filters.filter((filter) => filter.id !== id)
  return value === '' ? others : [...others, { id, value }]
}

type Filters = Pick<GridQueryTransform, 'columnFilters' | 'globalFilter'>

const isFilled = (text: string) => text.trim() !== ''

export const countColumnFilters = ({ columnFilters }: Pick<Filters, 'columnFilters'>): number =>
  columnFilters.filter(({ value }) => isFilled(value)).length

export const hasActiveFilter = (filters: Filters): boolean =>
  isFilled(filters.globalFilter) || countColumnFilters(filters) > 0
