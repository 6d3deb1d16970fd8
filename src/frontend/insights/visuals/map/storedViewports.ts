import { readPreference, writePreference } from '@/frontend/shell/preferences'
import type { MapViewport } from '@/shared/insights/mapConfig'
import { isRecord } from '@/shared/isRecord'
import { isStored } from '@/shared/storedValues'

const PREFERENCE = 'mapViewports'
const MAX_STORED_VIEWPORTS = 60

const readAll = (): Map<string, unknown> => {
  const stored = readPreference(PREFERENCE)
  return new Map(isRecord(stored) ? Object.entries(stored) : [])
}

const timeOf = (entry: unknown) =>
  isRecord(entry) && typeof entry.updatedAt === 'number' ? entry.updatedAt : 0

/** Where the user left the map of an insight, saved or not. */
export const loadSavedMapViewport = (key: string): MapViewport | undefined => {
  const entry = key ? readAll().get(key) : undefined
  return isRecord(entry) && isStored<MapViewport>(entry.viewport) ? entry.viewport : undefined
}

/** Without a viewport, deletes the stored one. Also deletes the oldest ones when there are too many. */
export const saveMapViewport = (key: string, viewport?: MapViewport): void => {
  if (!key) return
  const others = readAll()
  const wasStored = others.delete(key)
  if (!wasStored && !viewport) return
  const entries = [...others].sort(([, a], [, b]) => timeOf(a) - timeOf(b))
  if (viewport) entries.push([key, { viewport, updatedAt: Date.now() }])
  writePreference(PREFERENCE, Object.fromEntries(entries.slice(-MAX_STORED_VIEWPORTS)))
}
