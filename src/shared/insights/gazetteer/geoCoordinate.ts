import { toFiniteNumber } from '@/shared/insights/engine/values/toFiniteNumber'

/** Decimal degrees, east and north positive. */
export interface GeoCoordinate {
  lon: number
  lat: number
}

/** The coordinate that two cells name, or null. */
export const isValidCoordinate = (rawLatitude: unknown, rawLongitude: unknown): GeoCoordinate | null => {
  const lat = toFiniteNumber(rawLatitude)
  const lon = toFiniteNumber(rawLongitude)
  if (lat === null || lon === null || Math.abs(lat) > 90 || Math.abs(lon) > 180) return null
  return { lon, lat }
}

export const toGeoJsonCoord = ({ lon, lat }: GeoCoordinate): [longitude: number, latitude: number] => [
  lon,
  lat,
]

const US_BOXES = [
  { south: 24.3, north: 49.5, west: -125, east: -66.8 },
  { south: 51, north: 71.6, west: -179.2, east: -129.9 },
  { south: 18.8, north: 22.3, west: -160.3, east: -154.7 },
  { south: 17.6, north: 18.6, west: -67.4, east: -64.5 },
]

/** Roughly: the boxes around the states hold some of Canada and Mexico too. */
export const isCoordinateInUs = ({ lon, lat }: GeoCoordinate): boolean =>
  US_BOXES.some(({ south, north, west, east }) => lat >= south && lat <= north && lon >= west && lon <= east)
