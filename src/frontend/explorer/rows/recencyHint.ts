import { type ExplorerItem, getItemCategory, getItemId } from '@/frontend/explorer/items/explorerItem'
import type { LibraryStoreState } from '@/frontend/library/libraryStoreState'
import { getMruTimestamp } from '@/frontend/library/recency'
import { getCategoryMruEntries, isCaseInsensitiveMruCategory } from '@/frontend/library/recencyMap'

export const formatRelativeAccessHint = (accessedAt: number, now = Date.now()): string => {
  if (accessedAt <= 0) return ''
  const seconds = Math.max(0, Math.floor((now - accessedAt) / 1000))
  if (seconds < 60) return 'Last accessed just now'
  const minutes = Math.floor(seconds / 60)
  if (minutes < 60) return `Last accessed ${minutes}m ago`
  const hours = Math.floor(minutes / 60)
  return hours < 24 ? `Last accessed ${hours}h ago` : `Last accessed ${Math.floor(hours / 24)}d ago`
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
  return getMruTimestamp(entries, getItemId(item), isCaseInsensitiveMruCategory(category))
}
