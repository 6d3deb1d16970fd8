import { createStore } from 'zustand/vanilla'
import type { FileFilter, FolderEntry, Place } from '@/bridge/shell'
import { createLatestRequest } from '@/shared/latestRequest'
import type { FileSystem } from './fileSystem'
import {
  type Narrowing,
  narrowEntries,
  nextSort,
  type Sort,
  type SortColumn,
  sortEntries,
} from './folderRows'
import { crumbsOf, nameOf } from './paths'
import { usualFolder } from './startFolder'
import { visitFolder } from './visitFolder'

interface FolderState extends Narrowing {
  places: readonly Place[]
  /** Already the new folder while that is being read. */
  path: string
  status: { kind: 'loading' } | { kind: 'listed' } | { kind: 'failed'; message: string }
  /** Why another folder is shown than was asked for. */
  notice: string | null
  /** Everything in the folder, sorted. Stays until the next folder has been read. */
  entries: readonly FolderEntry[]
  sort: Sort
  /** The entries in the list. */
  rows: readonly FolderEntry[]
  /** By its path, so that it outlives another order of the rows. */
  selected: string | null
}

interface FolderActions {
  /** Begins in a folder, with a file selected, or where people usually keep their files. */
  begin: (path: string | null) => Promise<void>
  /** `from`: where the user comes from. What leads back there is selected. */
  goTo: (path: string, from?: string) => Promise<void>
  narrow: (change: Partial<Narrowing>) => void
  sortBy: (column: SortColumn) => void
  select: (path: string) => void
}

export type FolderStore = ReturnType<typeof createFolderStore>

/** One dialog's look into the file system. */
export const createFolderStore = (files: FileSystem, filter: FileFilter | undefined) =>
  createStore<FolderState & FolderActions>()((set, get) => {
    let places = Promise.resolve<readonly Place[]>([])
    const trips = createLatestRequest()

    return {
      places: [],
      path: '',
      status: { kind: 'loading' },
      notice: null,
      entries: [],
      sort: { column: 'name', descending: false },
      query: '',
      filter,
      showHidden: false,
      rows: [],
      selected: null,

      begin: async (path) => {
        places = files.listPlaces().catch(() => [])
        places.then((found) => set({ places: found }))
        // Looking for drives can take a while: a known folder doesn't wait for them.
        await get().goTo(path ?? usualFolder(await places))
      },

      goTo: async (path, from = path) => {
        const isLatest = trips.begin()
        // What is typed before the first folder is known is meant for it.
        const query = get().path === '' ? get().query : ''
        set({ path, status: { kind: 'loading' }, notice: null, query, selected: null })
        const visit = await visitFolder(files, path, async () => usualFolder(await places))
        if (!isLatest()) return
        if (visit.kind === 'failed') {
          const { path, message } = visit
          set({ path, status: { kind: 'failed', message }, entries: [], rows: [] })
          return
        }
        const { listing, isDetour } = visit
        const entries = sortEntries(listing.entries, get().sort)
        // Somebody may have begun to type meanwhile.
        const rows = narrowEntries(entries, get())
        const way = new Set(crumbsOf(from).map((crumb) => crumb.path))
        const selected = rows.find((row) => way.has(row.path)) ?? (get().query ? rows[0] : undefined)
        set({
          path: listing.path,
          status: { kind: 'listed' },
          notice: isDetour
            ? `“${nameOf(path)}” no longer exists. This is the nearest folder that does.`
            : null,
          entries,
          rows,
          selected: selected?.path ?? null,
        })
      },

      narrow: (change) => {
        const rows = narrowEntries(get().entries, { ...get(), ...change })
        const [first] = rows
        // What was typed leads to the first match, so that Enter opens it.
        const selected = change.query && first ? first.path : get().selected
        set({ ...change, rows, selected })
      },

      sortBy: (column) => {
        const sort = nextSort(get().sort, column)
        const entries = sortEntries(get().entries, sort)
        set({ sort, entries, rows: narrowEntries(entries, get()) })
      },

      select: (path) => set({ selected: path }),
    }
  })
