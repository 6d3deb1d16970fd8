import type { MapColorConfig } from './colorConfig'
import type { LocationRole } from './fieldOverride'

/** Settings of the two map visuals. */
export interface MapConfig {
  scope?: 'auto' | 'us' | 'world'
  mode?: MapMode
  basemap?: 'offline_vector' | 'online_street'
  latField?: string
  lonField?: string
  locationField?: string
  locationRole?: LocationRole
  /** Tell cities of the same name apart. */
  disambiguateStateField?: string
  disambiguateCountryField?: string
  pinOverlay?: PinOverlay
  /** Absent: 45. */
  clusterRadiusPx?: number
  /** Absent: 22. */
  heatmapRadiusPx?: number
  showRegionLabels?: boolean
  /** Absent: true. */
  showBubbleLabels?: boolean
  /** Absent: fit to the data. */
  viewport?: MapViewport
  colorConfig?: MapColorConfig
}

export type MapMode = 'points' | 'clusters' | 'heatmap' | 'choropleth' | 'bubbles' | 'choropleth_with_pins'

/** Pins over a region map. */
export interface PinOverlay {
  enabled: boolean
  latField?: string
  lonField?: string
  cluster: boolean
}

/** The last view the user left. */
export interface MapViewport {
  zoom?: number
  /** In the outline map's own coordinates: projected for the world, longitude and latitude for the US. */
  center?: [x: number, y: number]
  focusedRegion?: string
  streetZoom?: number
  streetCenter?: [longitude: number, latitude: number]
}
