import { readPreference, writePreference } from '@/frontend/shell/preferences'
import { isLibraryCategory, type LibraryCategory } from '@/shared/library/libraryCategory'
import { readMembers } from '@/shared/storedValues'
import { type MruEntry, recordMruEntry, removeMruEntry, sanitizeMruEntries } from './recency'
import { withoutConnection } from './withoutConnection'

type CategoryRecency = Partial<Record<LibraryCategory, MruEntry[]>>

/** By connection id, then category: the most recently used first. */
export type LibraryMruMap = Record<string, CategoryRecency>

const NAME = 'libraryMru'

export const getCategoryMruEntries = (
  map: LibraryMruMap,
  connectionId: string | null,
  category: LibraryCategory,
): MruEntry[] => (connectionId && map[connectionId]?.[category]) || []

export const recordLibraryMruAccess = (
  map: LibraryMruMap,
  connectionId: string,
  category: LibraryCategory,
  itemKey: string,
  now = Date.now(),
): LibraryMruMap => {
  const entries = recordMruEntry(map[connectionId]?.[category], itemKey, now)
  return { ...map, [connectionId]: { ...map[connectionId], [category]: entries } }
}

export const removeLibraryMruItem = (
  map: LibraryMruMap,
  connectionId: string,
  category: LibraryCategory,
  itemKey: string,
): LibraryMruMap => {
  const entries = map[connectionId]?.[category]
  if (!entries) return map
  const remaining = removeMruEntry(entries, itemKey)
  if (remaining.length === entries.length) return map
  const { [category]: _removed, ...others } = map[connectionId] ?? {}
  const lists = remaining.length ? { ...others, [category]: remaining } : others
  return Object.keys(lists).length ? { ...map, [connectionId]: lists } : withoutConnection(map, connectionId)
}

export const loadLibraryMruMap = (): LibraryMruMap =>
  readMembers(readPreference(NAME), (byCategory) =>
    readMembers(byCategory, (raw, category) => {
      const entries = sanitizeMruEntries(raw)
      return isLibraryCategory(category) && entries.length > 0 ? entries : null
    }),
  )

const saveLibraryMruMap = (map: LibraryMruMap): void => writePreference(NAME, map)

const MRU_FLUSH_DEBOUNCE_MS = 150

let pending: LibraryMruMap | null = null
let timer: ReturnType<typeof setTimeout> | undefined

const flushMruSnapshot = (): void => {
  clearTimeout(timer)
  if (pending) saveLibraryMruMap(pending)
  pending = null
}

/** Accesses come in bursts: one write holds them all, and a closing window waits for no timer. */
export const scheduleMruFlush = (map: LibraryMruMap): void => {
  pending = map
  if (typeof window !== 'undefined') window.addEventListener('pagehide', flushMruSnapshot)
  clearTimeout(timer)
  timer = setTimeout(flushMruSnapshot, MRU_FLUSH_DEBOUNCE_MS)
}
