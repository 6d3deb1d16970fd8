import type { GeoCoordinate } from './geoCoordinate'

/** A place that a cell names. */
export interface LocationMatch {
  /** Rows of the same place share it; for countries and states it is the name on the map. */
  canonicalName: string
  displayName: string
  coord: GeoCoordinate
  isUs: boolean
  code?: string
  countryIso2?: string
}
