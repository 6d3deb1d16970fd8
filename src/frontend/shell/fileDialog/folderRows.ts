/*
 * Sorts and narrows the entries of a folder without changing the array it is given. Sorting and
 * narrowing are separate steps, so a new query can filter the sorted entries again without another
 * sort.
 */
import type { FileFilter, FolderEntry } from '@/bridge/shell'
import { fitsFilter } from './fileFilter'

export type SortColumn = 'name' | 'size' | 'changed'

export interface Sort {
  column: SortColumn
  descending: boolean
}

/** Another column begins with what people look for there: the first name, the largest, the latest. */
export const nextSort = (sort: Sort, column: SortColumn): Sort => ({
  column,
  descending: sort.column === column ? !sort.descending : column !== 'name',
})

const names = new Intl.Collator(undefined, { numeric: true })

/**
 * `name` finds all equal here and leaves the order to the comparison of names in `sortEntries`.
 */
const orders: Record<SortColumn, (a: FolderEntry, b: FolderEntry) => number> = {
  name: () => 0,
  size: (a, b) => a.size - b.size,
  changed: (a, b) => (a.modifiedAt < b.modifiedAt ? -1 : Number(a.modifiedAt > b.modifiedAt)),
}

/** Folders first, whatever the order; equals by name. */
export const sortEntries = (entries: readonly FolderEntry[], { column, descending }: Sort) => {
  const sign = descending ? -1 : 1
  // That last comparison turns round for the name column alone: with the largest first, two files
  // of 10 bytes still stand from A to Z.
  return entries.toSorted(
    (a, b) =>
      Number(a.kind === 'file') - Number(b.kind === 'file') ||
      sign * orders[column](a, b) ||
      (column === 'name' ? sign : 1) * names.compare(a.name, b.name),
  )
}

export interface Narrowing {
  /** Part of a name. */
  query: string
  filter: FileFilter | undefined
  showHidden: boolean
}

export const narrowEntries = (entries: readonly FolderEntry[], { query, filter, showHidden }: Narrowing) => {
  // An empty query is part of every name, so it narrows nothing.
  const wanted = query.trim().toLowerCase()
  return entries.filter(
    ({ name, kind, hidden }) =>
      (showHidden || !hidden) &&
      (kind === 'folder' || fitsFilter(name, filter)) &&
      name.toLowerCase().includes(wanted),
  )
}
