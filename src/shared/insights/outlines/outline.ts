import type { Feature, MultiPolygon, Position } from 'geojson'
import { feature } from 'topojson-client'
import type { GeometryCollection, Topology } from 'topojson-specification'
import type { GeoCoordinate } from '@/shared/insights/gazetteer/geoCoordinate'
import type { OutlineName } from '@/shared/insights/mapConfig'

export type Pair = [number, number]

/** A country or a state, under the name that the gazetteer gives it. */
export type Shape = Feature<MultiPolygon, { name: string }>

/** Boundaries as their packages hold them. */
export type Atlas<Layer extends string> = Topology<Record<Layer, GeometryCollection<{ name: string }>>>

/** A map that needs no network, ready to be drawn. */
export interface Outline {
  name: OutlineName
  /** In degrees. */
  shapes: Shape[]
  /** Where a place lies among the shapes, some of which have moved into insets. */
  place: (coord: GeoCoordinate) => Pair
}

export interface Box {
  west: number
  south: number
  east: number
  north: number
}

export const boxAround = (positions: Position[]): Box => {
  const box = { west: Infinity, south: Infinity, east: -Infinity, north: -Infinity }
  for (const [lon = 0, lat = 0] of positions) {
    box.west = Math.min(box.west, lon)
    box.south = Math.min(box.south, lat)
    box.east = Math.max(box.east, lon)
    box.north = Math.max(box.north, lat)
  }
  return box
}

/** `margin`: degrees around the box that count to it. */
export const isInside = ([lon, lat]: Pair, { west, south, east, north }: Box, margin = 0): boolean =>
  lon >= west - margin && lon <= east + margin && lat >= south - margin && lat <= north + margin

export const middleOf = ({ west, south, east, north }: Box): Pair => [(west + east) / 2, (south + north) / 2]

const measureRing = (ring: Position[]): { center: Pair; area: number } => {
  let [twiceArea, x, y] = [0, 0, 0]
  for (const [index, [x1 = 0, y1 = 0]] of ring.entries()) {
    const [x2 = x1, y2 = y1] = ring[index + 1] ?? []
    const cross = x1 * y2 - x2 * y1
    twiceArea += cross
    x += (x1 + x2) * cross
    y += (y1 + y2) * cross
  }
  return { center: [x / (3 * twiceArea), y / (3 * twiceArea)], area: Math.abs(twiceArea) / 2 }
}

/** The centre of gravity of a shape's largest part, and that part's area in square degrees. */
export const measureMainland = ({ geometry }: Shape) =>
  geometry.coordinates
    .map(([outer = []]) => measureRing(outer))
    .reduce((largest, part) => (part.area > largest.area ? part : largest))

export const shapeOf = (name: string, polygons: Position[][][]): Shape => ({
  type: 'Feature',
  properties: { name },
  geometry: { type: 'MultiPolygon', coordinates: polygons },
})

export const readShapes = <Layer extends string>(atlas: Atlas<Layer>, layer: Layer): Shape[] =>
  feature(atlas, atlas.objects[layer]).features.flatMap(({ properties: { name }, geometry }) => {
    if (geometry.type === 'Polygon') return shapeOf(name, [geometry.coordinates])
    return geometry.type === 'MultiPolygon' ? shapeOf(name, geometry.coordinates) : []
  })
