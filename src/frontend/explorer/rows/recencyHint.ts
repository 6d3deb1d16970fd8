/*
 * Finds when an item was last used on a connection and words such a time as a hint. Zero means no
 * access on both sides: the lookup returns it for an item without a category, and the wording
 * turns it into an empty string.
 */
import type { LibraryStoreState } from '@/frontend/library/libraryStoreState'
import { getMruTimestamp } from '@/frontend/library/recency'
import { getCategoryMruEntries } from '@/frontend/library/recencyMap'
import { type ExplorerItem, getItemCategory, getItemId } from '@/frontend/state/items/explorerItem'
import { formatAge } from '@/shared/formatAge'

export const formatRelativeAccessHint = (accessedAt: number, now = Date.now()): string => {
  if (accessedAt <= 0) return ''
  const seconds = (now - accessedAt) / 1000
  // Times are in milliseconds, ages in seconds. An access that lies in the future, as after a
  // clock change, gives a negative age and reads "just now" too.
  return `Last accessed ${seconds < 60 ? 'just now' : formatAge(seconds)}`
}

/** 0: never. */
export const getLastAccess = (
  { mruByConnection }: Pick<LibraryStoreState, 'mruByConnection'>,
  connectionId: string | null,
  item: ExplorerItem,
): number => {
  const category = getItemCategory(item)
  if (!category) return 0
  const entries = getCategoryMruEntries(mruByConnection, connectionId, category)
  return getMruTimestamp(entries, getItemId(item))
}
