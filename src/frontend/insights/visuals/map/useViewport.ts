import { useEffect, useState } from 'react'
import type { VisualProps } from '@/frontend/insights/visuals/visual'
import type { MapScope, MapViewport, OutlineName } from '@/shared/insights/mapConfig'
import { loadSavedMapViewport, saveMapViewport } from './storedViewports'

/** The two outlines have other coordinates: a view of the one would be open sea on the other. */
const forOutline = (stored: MapViewport | undefined, outline: OutlineName): MapViewport => {
  if (!stored?.outline || stored.outline === outline) return stored ?? {}
  return { streetZoom: stored.streetZoom, streetCenter: stored.streetCenter }
}

/** The view that the user left, kept in the settings and beside them. Another scope or outline begins anew. */
export const useViewport = (
  { settings, storageKey, onChange }: VisualProps,
  scope: MapScope,
  outline: OutlineName,
) => {
  const frame = `${scope} ${outline}`
  const [kept, setKept] = useState(() => ({
    frame,
    viewport: forOutline(settings.mapConfig?.viewport ?? loadSavedMapViewport(storageKey), outline),
    isOutdated: false,
  }))
  if (kept.frame !== frame) setKept({ frame, viewport: {}, isOutdated: true })
  useEffect(() => {
    if (kept.isOutdated) saveMapViewport(storageKey)
  }, [kept, storageKey])

  const keep = (viewport?: MapViewport) => {
    setKept({ frame, viewport: viewport ?? {}, isOutdated: false })
    saveMapViewport(storageKey, viewport)
    onChange({ mapConfig: { viewport } }, { markDirty: false })
  }
  return {
    frame,
    viewport: kept.viewport,
    persistViewport: (patch: MapViewport) => keep({ ...kept.viewport, ...patch }),
    clearViewport: () => keep(),
  }
}
