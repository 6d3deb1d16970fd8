import type { MapColorConfig } from './colorConfig'
import type { LocationRole } from './fieldOverride'

/** Settings of the two map visuals. */
export interface MapConfig {
  scope?: MapScope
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
  clusterRadiusPx?: number
  heatmapRadiusPx?: number
  showRegionLabels?: boolean
  /** Absent: true. */
  showBubbleLabels?: boolean
  /** Absent: fit to the data. */
  viewport?: MapViewport
  colorConfig?: MapColorConfig
}

/** The settings with the columns that the user didn't choose. */
export interface MapPlacing extends MapConfig {
  /** Tells a ZIP code from the postal codes of other countries. */
  disambiguateCityField?: string
}

export const DEFAULT_CLUSTER_RADIUS_PX = 45
export const DEFAULT_HEATMAP_RADIUS_PX = 22

/** The two maps that need no network. */
export type OutlineName = 'world' | 'us'

/** A part of the world's outline. */
export type Continent = 'north_america' | 'south_america' | 'europe' | 'africa' | 'asia' | 'oceania'

export type MapScope = 'auto' | OutlineName | Continent

export type MapMode = 'points' | 'clusters' | 'heatmap' | 'choropleth' | 'bubbles' | 'choropleth_with_pins'

/** Pins over a region map. */
interface PinOverlay {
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
  /** Which outline these three are meant for. Absent: either. */
  outline?: OutlineName
  streetZoom?: number
  streetCenter?: [longitude: number, latitude: number]
}
