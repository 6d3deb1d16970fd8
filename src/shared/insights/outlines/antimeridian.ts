import type { Position } from 'geojson'
import { type Pair, type Shape, shapeOf } from './outline'

const hasAntimeridianJump = (ring: Position[]): boolean =>
  ring.some(([lon = 0], index) => Math.abs(lon - (ring[index - 1]?.[0] ?? lon)) > 180)

/** Longitudes that run on past 180 degrees instead of jumping. */
const unwrap = (ring: Position[]): Pair[] => {
  let previous = ring[0]?.[0] ?? 0
  return ring.map(([lon = 0, lat = 0]) => {
    previous = lon + 360 * Math.round((previous - lon) / 360)
    return [previous, lat]
  })
}

/** The part of a closed ring east (1) or west (-1) of a meridian, closed again. */
const clip = (ring: Pair[], meridian: number, side: 1 | -1): Pair[] => {
  const isInside = ([lon]: Pair) => (lon - meridian) * side >= 0
  const kept = ring.flatMap((from, index): Pair[] => {
    const to = ring[index + 1]
    if (!to) return []
    if (isInside(from) === isInside(to)) return isInside(to) ? [to] : []
    const crossing: Pair = [
      meridian,
      from[1] + ((to[1] - from[1]) * (meridian - from[0])) / (to[0] - from[0]),
    ]
    return isInside(to) ? [crossing, to] : [crossing]
  })
  return kept.length < 3 ? [] : [...kept, ...kept.slice(0, 1)]
}

/** A closed ring, cut where it crosses the date line: drawn whole, it would smear across the map. */
export const splitAntimeridianRing = (ring: Position[]): Position[][] => {
  if (!hasAntimeridianJump(ring)) return [ring]
  const unwrapped = unwrap(ring)
  const pieces = [-360, 0, 360]
    .map((shift) =>
      clip(clip(unwrapped, shift - 180, 1), shift + 180, -1).map(([lon, lat]) => [lon - shift, lat]),
    )
    .filter((piece) => piece.length > 0)
  return pieces.length > 0 ? pieces : [ring]
}

/** No country has a hole in a part that crosses the line. */
export const sanitizeFeatureAntimeridian = ({ properties, geometry }: Shape): Shape =>
  shapeOf(
    properties.name,
    geometry.coordinates.flatMap((polygon) => {
      const [outer = []] = polygon
      return hasAntimeridianJump(outer) ? splitAntimeridianRing(outer).map((ring) => [ring]) : [polygon]
    }),
  )
