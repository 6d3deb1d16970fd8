import { compareNames } from '@/shared/library/compareNames'
import type { MruEntry } from './recency'

export const SIDEBAR_TOP_LIMIT = 9

export interface SidebarTopItems<T> {
  visible: T[]
  totalCount: number
  /** The section ends with a row that leads to the rest of its items. */
  showLibraryRow: boolean
}

/** The items last used, newest first; free places go to the others in the order of `fallbackCompare`. */
export const resolveSidebarTopItems = <T>(
  items: readonly T[],
  mruEntries: readonly MruEntry[],
  getKey: (item: T) => string,
  fallbackCompare: (a: T, b: T) => number,
): SidebarTopItems<T> => {
  const byKey = new Map(items.map((item) => [getKey(item), item]))
  const lastUsed = new Set<T>()
  for (const { itemKey } of mruEntries.toSorted((a, b) => b.lastAccessedAt - a.lastAccessedAt)) {
    if (lastUsed.size === SIDEBAR_TOP_LIMIT) break
    const item = byKey.get(itemKey)
    if (item) lastUsed.add(item)
  }

  const isFull = lastUsed.size === SIDEBAR_TOP_LIMIT
  const others = isFull ? [] : items.filter((item) => !lastUsed.has(item)).sort(fallbackCompare)
  return {
    visible: [...lastUsed, ...others].slice(0, SIDEBAR_TOP_LIMIT),
    totalCount: items.length,
    showLibraryRow: items.length > SIDEBAR_TOP_LIMIT,
  }
}

/** The latest change first; without a time, last. */
export const compareArtifactsByRecency = (
  a: { updatedAt?: string; name: string },
  b: { updatedAt?: string; name: string },
): number => {
  const [aTime, bTime] = [a.updatedAt ?? '', b.updatedAt ?? '']
  if (aTime !== bTime) return aTime > bTime ? -1 : 1
  return compareNames(a.name, b.name)
}
