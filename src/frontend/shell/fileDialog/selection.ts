import type { FolderEntry } from '@/bridge/shell'

/** By path, so that it outlives another order of the rows. */
export interface Selection {
  paths: ReadonlySet<string>
  /** The row that the keyboard stands on. */
  cursor: string | null
  /** Where a range begins. */
  anchor: string | null
}

export const nothingSelected: Selection = { paths: new Set(), cursor: null, anchor: null }

export const selectOnly = (path: string): Selection => ({
  paths: new Set([path]),
  cursor: path,
  anchor: path,
})

const filesOf = (rows: readonly FolderEntry[]) =>
  new Set(rows.filter(({ kind }) => kind === 'file').map(({ path }) => path))

/** Adds or removes one file. A folder is always selected alone: it is entered, not chosen. */
export const toggleRow = (
  rows: readonly FolderEntry[],
  { paths }: Selection,
  row: FolderEntry,
): Selection => {
  if (row.kind === 'folder') return selectOnly(row.path)
  const files = filesOf(rows.filter(({ path }) => paths.has(path)))
  if (!files.delete(row.path)) files.add(row.path)
  return { paths: files, cursor: row.path, anchor: row.path }
}

/** The files between the anchor and the row. */
export const extendTo = (
  rows: readonly FolderEntry[],
  { anchor }: Selection,
  row: FolderEntry,
): Selection => {
  const to = rows.indexOf(row)
  const from = rows.findIndex(({ path }) => path === anchor)
  if (from < 0) return selectOnly(row.path)
  const files = filesOf(rows.slice(Math.min(from, to), Math.max(from, to) + 1))
  return { paths: files.size > 0 ? files : new Set([row.path]), cursor: row.path, anchor }
}

export const selectEvery = (rows: readonly FolderEntry[], selection: Selection): Selection => ({
  ...selection,
  paths: filesOf(rows),
})

/** The row that a key leads to from row `at` (-1: none yet); undefined where the key means nothing to a list. */
export const rowAfterKey = (key: string, at: number, count: number, page: number): number | undefined => {
  const moves: Record<string, number> = {
    ArrowUp: at < 0 ? count : at - 1,
    ArrowDown: at + 1,
    PageUp: at - page,
    PageDown: at + page,
    Home: 0,
    End: count - 1,
  }
  const wanted = moves[key]
  return wanted === undefined || count === 0 ? undefined : Math.max(0, Math.min(wanted, count - 1))
}
