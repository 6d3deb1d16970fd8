import type { Position } from 'geojson'
import { type Atlas, boxAround, isInside, type Outline, type Pair, readShapes, shapeOf } from './outline'

/** Too small to be drawn. Marks stand for them, in insets of their own or beside Puerto Rico. */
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
  { name: 'Guam', west: -114, south: 24, width: 0.2 },
  { name: 'Commonwealth of the Northern Mariana Islands', west: -114, south: 26, width: 0.2 },
  { name: 'American Samoa', west: -111, south: 24, width: 0.2 },
]

/** Places this many degrees off a state still move with it, because its shape lacks the smallest islands. */
const SHORE = 0.5

/** The last of the Aleutians lie beyond the date line. */
const unwrapAlaskaLongitude = ([lon = 0, lat = 0]: Position): Pair => [lon > 0 ? lon - 360 : lon, lat]

/** The states, with the distant ones in insets. One linear map moves a state and the places in it. */
export const prepareUsOutline = (atlas: Atlas<'states'>): Outline => {
  const states = readShapes(atlas, 'states')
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
    shapes: states
      .filter(({ properties }) => !EXCLUDED_US_TERRITORIES.includes(properties.name))
      .map(
        (state) =>
          insets.find(({ shape }) => shape.properties.name === state.properties.name)?.shape ?? state,
      ),
    place: ({ lon, lat }) => {
      const unwrapped = unwrapAlaskaLongitude([lon, lat])
      return insets.find(({ home }) => isInside(unwrapped, home, SHORE))?.move(unwrapped) ?? [lon, lat]
    },
  }
}
