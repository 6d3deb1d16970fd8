import { clamp } from '@/shared/clamp'
import { isRecord } from '@/shared/isRecord'

const MIN_RESULT_COL_WIDTH = 64
const MAX_RESULT_COL_WIDTH = 800
const MAX_STORED_QUERY_KEYS = 200

/** Whole pixels by column name. */
export type ColumnWidths = ReadonlyMap<string, number>

/** The user's widths for each grid, the grid last written at the end. */
export type ResultColumnWidthsStore = ReadonlyMap<string, ColumnWidths>

export const clampResultColumnWidth = (width: number): number =>
  Number.isFinite(width) ? clamp(Math.round(width), MIN_RESULT_COL_WIDTH, MAX_RESULT_COL_WIDTH) : 120

const validWidths = (widths: Iterable<[string, unknown]>): ColumnWidths => {
  const valid = new Map<string, number>()
  for (const [name, width] of widths)
    if (typeof width === 'number' && Number.isFinite(width)) valid.set(name, clampResultColumnWidth(width))
  return valid
}

/** Reads whatever the storage holds; what makes no sense is left out. */
export const parseResultColumnWidthsStore = (stored: unknown): ResultColumnWidthsStore => {
  if (!isRecord(stored) || !isRecord(stored.entries)) return new Map()
  const entries = new Map(
    Object.entries(stored.entries).map(([key, widths]) => [
      key,
      validWidths(isRecord(widths) ? Object.entries(widths) : []),
    ]),
  )
  const order = Array.isArray(stored.order) ? stored.order : []
  const store = new Map<string, ColumnWidths>()
  for (const key of [...order, ...entries.keys()]) {
    const widths = entries.get(key)
    if (key !== '' && widths && widths.size > 0 && !store.has(key)) store.set(key, widths)
  }
  return store
}

/** The stored form: `order` keeps the sequence, which an object's members need not. */
export const serializeResultColumnWidthsStore = (store: ResultColumnWidthsStore) => ({
  entries: Object.fromEntries([...store].map(([key, widths]) => [key, Object.fromEntries(widths)])),
  order: [...store.keys()],
})

/** Replaces all saved widths of the grid, unless none of the new ones is valid. */
export const setSavedColumnWidths = (
  store: ResultColumnWidthsStore,
  gridKey: string,
  widths: ColumnWidths,
): ResultColumnWidthsStore => {
  const valid = validWidths(widths)
  if (gridKey === '' || valid.size === 0) return store
  const others = [...store].filter(([key]) => key !== gridKey)
  return new Map([...others.slice(1 - MAX_STORED_QUERY_KEYS), [gridKey, valid]])
}

export const clearSavedColumnWidths = (
  store: ResultColumnWidthsStore,
  gridKey: string,
): ResultColumnWidthsStore =>
  store.has(gridKey) ? new Map([...store].filter(([key]) => key !== gridKey)) : store
