import type { Ref } from 'react'
import type { ChosenLegend } from '@/frontend/insights/charts/legendChoice'
import type { VisualMotion } from '@/frontend/insights/motion/entrance'
import type { GeoAggregateResult } from '@/shared/insights/engine/geo/geoData'
import type { MapViewport } from '@/shared/insights/mapConfig'
import type { MapLook } from './mapLook'

/** What the outline and the street map have in common: either can lie under the same controls. */
export interface BasemapProps {
  geoData: GeoAggregateResult
  look: MapLook
  legend: ChosenLegend
  motion: VisualMotion | undefined
  /** The view that the map opens with. */
  viewport: MapViewport
  /** Gets only the members that have changed. */
  onViewportChange: (patch: MapViewport) => void
  /** The user has asked for the usual view. */
  onReset: () => void
  ref: Ref<BasemapHandle>
}

export interface BasemapHandle {
  zoomIn: () => void
  zoomOut: () => void
  fitToData: () => void
  /** A data URL; null while there is nothing to see. */
  capturePng: () => string | null | Promise<string | null>
}
