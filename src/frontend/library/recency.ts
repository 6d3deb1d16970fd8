import { isRecord } from '@/shared/isRecord'

/** The latest access to an item, whose key is spelled as it was then. */
export interface MruEntry {
  itemKey: string
  lastAccessedAt: number
  accessCount: number
}

const MAX_MRU_PER_CATEGORY = 30

export const normalizeLookupKey = (key: string, caseInsensitive: boolean): string =>
  caseInsensitive ? key.toLowerCase() : key

/** Puts the item first, also when the clock was set back since the last access. */
export const recordMruEntry = (
  entries: readonly MruEntry[] = [],
  itemKey: string,
  now = Date.now(),
  caseInsensitive = false,
): MruEntry[] => {
  const key = itemKey.trim()
  if (!key) return [...entries]
  const others = removeMruEntry(entries, key, caseInsensitive)
  const earlier = entries.find((entry) => !others.includes(entry))
  const entry: MruEntry = {
    itemKey: key,
    lastAccessedAt: Math.max(now, ...others.map((other) => other.lastAccessedAt)),
    accessCount: (earlier?.accessCount ?? 0) + 1,
  }
  return [entry, ...others].slice(0, MAX_MRU_PER_CATEGORY)
}

export const removeMruEntry = (
  entries: readonly MruEntry[] = [],
  itemKey: string,
  caseInsensitive = false,
): MruEntry[] => {
  const key = normalizeLookupKey(itemKey.trim(), caseInsensitive)
  return entries.filter((entry) => normalizeLookupKey(entry.itemKey, caseInsensitive) !== key)
}

/** 0: never, as far as is known. */
export const getMruTimestamp = (
  entries: readonly MruEntry[] = [],
  itemKey: string,
  caseInsensitive = false,
): number => {
  const key = normalizeLookupKey(itemKey, caseInsensitive)
  const entry =
    entries.find((candidate) => candidate.itemKey === itemKey) ??
    entries.find((candidate) => normalizeLookupKey(candidate.itemKey, caseInsensitive) === key)
  return entry?.lastAccessedAt ?? 0
}

export const buildMruTimestampMap = (
  entries: readonly MruEntry[] = [],
  caseInsensitive = false,
): Map<string, number> => {
  const timestamps = new Map<string, number>()
  for (const { itemKey, lastAccessedAt } of entries) {
    const key = normalizeLookupKey(itemKey, caseInsensitive)
    timestamps.set(key, Math.max(lastAccessedAt, timestamps.get(key) ?? 0))
  }
  return timestamps
}

const isFiniteNumber = (value: unknown): value is number => Number.isFinite(value)

export const sanitizeMruEntries = (raw: unknown, caseInsensitive: boolean): MruEntry[] => {
  const byKey = new Map<string, MruEntry>()
  for (const element of Array.isArray(raw) ? raw : []) {
    if (byKey.size === MAX_MRU_PER_CATEGORY) break
    if (!isRecord(element) || typeof element.itemKey !== 'string') continue
    const { lastAccessedAt, accessCount } = element
    const itemKey = element.itemKey.trim()
    const key = normalizeLookupKey(itemKey, caseInsensitive)
    if (!itemKey || byKey.has(key)) continue
    byKey.set(key, {
      itemKey,
      lastAccessedAt: isFiniteNumber(lastAccessedAt) ? lastAccessedAt : 0,
      accessCount: isFiniteNumber(accessCount) ? Math.max(1, Math.trunc(accessCount)) : 1,
    })
  }
  return [...byKey.values()]
}
