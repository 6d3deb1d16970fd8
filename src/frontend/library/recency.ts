/*
 * Keeps a short list of recently used items, newest first, each with its last access and a count.
 * Recording and removing return new arrays, and stored data passes through `sanitizeMruEntries` to
 * become such a list. A key appears once, and the length is capped.
 */
import { isRecord } from '@/shared/isRecord'
import { readItemKey } from '@/shared/library/libraryItemKey'

/** The latest access to an item. */
export interface MruEntry {
  itemKey: string
  lastAccessedAt: number
  accessCount: number
}

const MAX_MRU_PER_CATEGORY = 30

/** Puts the item first, also when the clock was set back since the last access. */
export const recordMruEntry = (
  entries: readonly MruEntry[] = [],
  itemKey: string,
  now = Date.now(),
): MruEntry[] => {
  if (!readItemKey(itemKey)) return [...entries]
  // The old entry is taken out first, so the item cannot appear twice. Its count is therefore read
  // from `entries`.
  const others = removeMruEntry(entries, itemKey)
  const earlier = entries.find((entry) => entry.itemKey === itemKey)
  // With others at 0 to 29 and a clock at 5, the time becomes 29, so no other entry looks newer.
  const entry: MruEntry = {
    itemKey,
    lastAccessedAt: Math.max(now, ...others.map((other) => other.lastAccessedAt)),
    accessCount: (earlier?.accessCount ?? 0) + 1,
  }
  // The cut falls at the end, where the oldest entries are.
  return [entry, ...others].slice(0, MAX_MRU_PER_CATEGORY)
}

export const removeMruEntry = (entries: readonly MruEntry[] = [], removedKey: string): MruEntry[] =>
  entries.filter(({ itemKey }) => itemKey !== removedKey)

/** 0: never, as far as is known. */
export const getMruTimestamp = (entries: readonly MruEntry[] = [], soughtKey: string): number =>
  entries.find(({ itemKey }) => itemKey === soughtKey)?.lastAccessedAt ?? 0

/**
 * Converts nothing: a numeric string, NaN or Infinity is refused.
 */
const isFiniteNumber = (value: unknown): value is number => Number.isFinite(value)

export const sanitizeMruEntries = (raw: unknown): MruEntry[] => {
  const byKey = new Map<string, MruEntry>()
  for (const element of Array.isArray(raw) ? raw : []) {
    if (byKey.size === MAX_MRU_PER_CATEGORY) break
    if (!isRecord(element)) continue
    const { lastAccessedAt, accessCount } = element
    const itemKey = readItemKey(element.itemKey)
    // The first of two equal keys wins, which in a list kept newest first is the later access.
    if (!itemKey || byKey.has(itemKey)) continue
    // Fractions are cut before the lower limit applies, so 0.5 becomes 0 and then 1.
    byKey.set(itemKey, {
      itemKey,
      lastAccessedAt: isFiniteNumber(lastAccessedAt) ? lastAccessedAt : 0,
      accessCount: isFiniteNumber(accessCount) ? Math.max(1, Math.trunc(accessCount)) : 1,
    })
  }
  return [...byKey.values()]
}
