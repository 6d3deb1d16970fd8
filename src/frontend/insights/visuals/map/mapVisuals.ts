/*
 * Defines the two kinds of map for the insight visuals. Both share the lazily loaded view and
 * style panel, and differ in their icon and in the type their `adapt` passes on when it fills in
 * the map configuration.
 */
import { Globe, MapPin } from 'lucide-react'
import { lazyPart } from '@/frontend/common/lazyPart'
import type { Visual } from '@/frontend/insights/visuals/visual'
import type { MapVisualType } from '@/shared/insights/visualType'
import { buildDefaultMapConfigForVisual } from './buildDefaultMapConfigForVisual'

const placeOnMap =
  (visualType: MapVisualType): Visual['adapt'] =>
  ({ encoding, mapConfig: existing }, { classifiedFields, streetBasemapEnabled }) => {
    const mapConfig = buildDefaultMapConfigForVisual(
      visualType,
      classifiedFields,
      existing,
      streetBasemapEnabled,
    )
    const { locationField } = mapConfig
    // An `x` that is already set stays as it is. Without a location field, or for points, the
    // encoding is passed on unchanged.
    const needsPlace = visualType === 'geo_region' && locationField && !encoding.x
    return { mapConfig, encoding: needsPlace ? { ...encoding, x: { field: locationField } } : encoding }
  }

const map = {
  label: 'Map',
  tone: 'warm',
  View: lazyPart(() => import('./GeoMapVisual'), 'GeoMapVisual'),
  Style: lazyPart(() => import('./MapStyle'), 'MapStyle'),
  styleHeading: 'Map Style',
} as const

export const MAP_VISUALS: Record<MapVisualType, Visual> = {
  geo_region: { ...map, icon: Globe, adapt: placeOnMap('geo_region') },
  geo_points: { ...map, icon: MapPin, adapt: placeOnMap('geo_points') },
}
