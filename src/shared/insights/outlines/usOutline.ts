import type { Position } from 'geojson'
import { type Atlas, type Box, boxAround, type Outline, type Pair, readShapes, shapeOf } from './outline'

const EXCLUDED_US_TERRITORIES = [
  'American Samoa',
  'Commonwealth of the Northern Mariana Islands',
  'Guam',
  'United States Virgin Islands',
]

/** The south-west corner of each inset, and its width. */
const INSETS = [
  { name: 'Alaska', west: -131, south: 25, width: 15 },
  { name: 'Hawaii', west: -110, south: 28, width: 5 },
  { name: 'Puerto Rico', west: -76, south: 26, width: 2 },
]

/** Degrees around a state from which places move with it: its shape lacks the smallest islands. */
const SHORE = 0.5

/** The last of the Aleutians lie beyond the date line. */
const unwrapAlaskaLongitude = ([lon = 0, lat = 0]: Position): Pair => [lon > 0 ? lon - 360 : lon, lat]

const isNear = ([lon, lat]: Pair, { west, south, east, north }: Box) =>
  lon >= west - SHORE && lon <= east + SHORE && lat >= south - SHORE && lat <= north + SHORE

/** The states, with the distant ones in insets. One linear map moves a state and the places in it. */
export const prepareUsOutline = (atlas: Atlas<'states'>): Outline => {
  const states = readShapes(atlas, 'states').filter(
    ({ properties }) => !EXCLUDED_US_TERRITORIES.includes(properties.name),
  )
  const insets = INSETS.map(({ name, west, south, width }) => {
    const polygons = states.find(({ properties }) => properties.name === name)?.geometry.coordinates ?? []
    const home = boxAround(polygons.flat(2).map(unwrapAlaskaLongitude))
    const scale = width / (home.east - home.west)
    const move = (position: Position): Pair => {
      const [lon, lat] = unwrapAlaskaLongitude(position)
      return [west + (lon - home.west) * scale, south + (lat - home.south) * scale]
    }
    return {
      home,
      move,
      shape: shapeOf(
        name,
        polygons.map((rings) => rings.map((ring) => ring.map(move))),
      ),
    }
  })
  return {
    name: 'us',
    shapes: states.map(
      (state) => insets.find(({ shape }) => shape.properties.name === state.properties.name)?.shape ?? state,
    ),
    place: ({ lon, lat }) => {
      const unwrapped = unwrapAlaskaLongitude([lon, lat])
      return insets.find(({ home }) => isNear(unwrapped, home))?.move(unwrapped) ?? [lon, lat]
    },
  }
}
