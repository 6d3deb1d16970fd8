/*
 * Draws the world without Antarctica and supplies the projection and country focus that go with
 * it. Projecting and unprojecting share one latitude clamp and one narrowing factor, so a change
 * to either must reach both directions.
 */
import { toGeoJsonCoord } from '@/shared/insights/gazetteer/geoCoordinate'
import { sanitizeFeatureAntimeridian } from './antimeridian'
import {
  type Atlas,
  type Box,
  boxAround,
  middleOf,
  type Outline,
  type Pair,
  readShapes,
  type Shape,
} from './outline'

export const prepareWorldOutline = (atlas: Atlas<'countries'>): Outline => ({
  name: 'world',
  shapes: readShapes(atlas, 'countries')
    .filter(({ properties }) => properties.name !== 'Antarctica')
    .map(sanitizeFeatureAntimeridian),
  place: toGeoJsonCoord,
})

const STRETCH = 1.18
const clampLatitude = (lat: number) => Math.max(-85, Math.min(85, lat))
const narrowing = (lat: number) => 0.86 + 0.14 * Math.cos((lat * Math.PI) / 180)

/** Meridians bend a little towards the poles; y grows downwards. */
export const projectWorldCenter = ([lon = 0, lat = 0]: number[]): Pair => [
  lon * narrowing(clampLatitude(lat)),
  -clampLatitude(lat) * STRETCH,
]

export const WORLD_PROJECTION = {
  project: projectWorldCenter,
  // Latitude comes back first, because the narrowing of x depends on it: y = -59 gives 59 / 1.18 =
  // 50 degrees, and x is then divided by about 0.95. A latitude of 89 was clamped on the way in
  // and returns as 85.
  unproject: ([x = 0, y = 0]: number[]): Pair => {
    const lat = clampLatitude(-y / STRETCH)
    return [x / narrowing(lat), lat]
  },
}

interface RegionFocus {
  /** In degrees. */
  center: Pair
  zoom: number
}

const areaOf = ({ west, south, east, north }: Box) => (east - west) * (north - south)

/** The view that shows a country's largest part: France without its lands overseas. */
export const computeFeatureFocus = ({ geometry }: Shape): RegionFocus | undefined => {
  const [box] = geometry.coordinates
    .flatMap(([outer = []]) => (outer.length < 3 ? [] : boxAround(outer)))
    .filter(({ west, east }) => east - west <= 180)
    .sort((a, b) => areaOf(b) - areaOf(a))
  if (!box) return undefined
  // The tighter side decides: a box 60 wide and 45 high gets min(3, 2) = 2, which the lower bound
  // lifts to 2.2.
  const zoom = Math.min(180 / (box.east - box.west), 90 / (box.north - box.south))
  return { center: middleOf(box), zoom: Math.max(2.2, Math.min(7.5, zoom)) }
}
