import { compareNames } from '@/shared/library/compareNames'
import { type MruEntry, normalizeLookupKey } from './recency'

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
  { limit = SIDEBAR_TOP_LIMIT, caseInsensitive = false } = {},
): SidebarTopItems<T> => {
  const places = Math.max(0, limit)
  const byKey = new Map<string, T>()
  const index = (key: string, item: T) => byKey.has(key) || byKey.set(key, item)
  for (const item of items) index(getKey(item), item)
  if (caseInsensitive) for (const item of items) index(getKey(item).toLowerCase(), item)

  const chosen = new Map<string, T>()
  for (const { itemKey } of [...mruEntries].sort((a, b) => b.lastAccessedAt - a.lastAccessedAt)) {
    if (chosen.size >= places) break
    const item = byKey.get(itemKey) ?? byKey.get(normalizeLookupKey(itemKey, caseInsensitive))
    if (item && !chosen.has(getKey(item))) chosen.set(getKey(item), item)
  }

  const visible = [...chosen.values()]
  if (visible.length < places) {
    const taken = new Set(visible)
    const others = items.filter((item) => !taken.has(item)).sort(fallbackCompare)
    visible.push(...others.slice(0, places - visible.length))
  }
  return { visible, totalCount: items.length, showLibraryRow: items.length > places }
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

export const compareSchemaObjectsByName = (a: { fullName: string }, b: { fullName: string }): number =>
  compareNames(a.fullName, b.fullName)
