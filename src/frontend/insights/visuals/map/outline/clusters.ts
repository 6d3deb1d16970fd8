import Supercluster from 'supercluster'
import { formatRowCount } from '@/shared/counts'
import type { GeoPoint } from '@/shared/insights/gazetteer/resolveCoordinatePoints'
import type { OutlineName } from '@/shared/insights/mapConfig'
import type { Outline, Pair } from '@/shared/insights/outlines/outline'
import { MAX_ZOOM, toViewCoordinates, US_ASPECT } from './outlineView'

export interface Cluster {
  /** In the coordinates of the outline's shapes. */
  position: Pair
  pointCount: number
  /** "1.2k" */
  pointCountAbbreviated: string
  /** The sum over its points. */
  value: number
}

/** Points as they are drawn at one zoom. */
export interface Pins {
  clusters: Cluster[]
  singles: GeoPoint[]
}

/** More marks than these can't be dragged about smoothly. */
export const MAX_PINS = 5000
export const PIN_SIZE = 12
const LARGEST_DISC = 44
const GAP = 2
const USUAL_RADIUS = 45

export const sizeOfCluster = (pointCount: number): number =>
  Math.min(LARGEST_DISC, Math.round(22 + 4.5 * Math.log2(pointCount + 1)))

const WIDEST = { us: 3, world: 1 }
const LEVELS_PER_DOUBLING = 2.1

export const mapZoomToClusterZoom = (zoom: number, outline: OutlineName): number =>
  Math.round(WIDEST[outline] + LEVELS_PER_DOUBLING * Math.log2(Math.max(1, zoom)))

/** The smallest zoom of the map at which this cluster zoom is used. */
const leastMapZoom = (clusterZoom: number, outline: OutlineName): number =>
  Math.max(1, 2 ** ((clusterZoom - 0.5 - WIDEST[outline]) / LEVELS_PER_DOUBLING))

/** Where things lie in pixels, at the smallest zoom at which this cluster zoom is used. `degreePx`: a degree at zoom 1. */
export const screenAt = (
  clusterZoom: number,
  outline: OutlineName,
  degreePx: number,
): ((position: Pair) => Pair) => {
  const scale = degreePx * leastMapZoom(clusterZoom, outline)
  return (position) => {
    const [x, y] = toViewCoordinates(position, outline)
    return [x * scale, (y * scale) / (outline === 'us' ? US_ASPECT : 1)]
  }
}

/** A cluster or, with `point`, a single point. */
interface Mark extends Omit<Cluster, 'pointCountAbbreviated'> {
  point?: GeoPoint
}

const sizeOf = ({ point, pointCount }: Mark): number => (point ? PIN_SIZE : sizeOfCluster(pointCount))

const join = (a: Mark, b: Mark): Mark => {
  const pointCount = a.pointCount + b.pointCount
  const middle = (at: 0 | 1) => (a.position[at] * a.pointCount + b.position[at] * b.pointCount) / pointCount
  return { position: [middle(0), middle(1)], pointCount, value: a.value + b.value }
}

/** Marks that would lie on each other become one. */
const joinOverlapping = (marks: Mark[], toScreen: (position: Pair) => Pair, spread: number): Mark[] => {
  const reach = (LARGEST_DISC + GAP) * spread
  const slots: { mark: Mark }[] = []
  const cells = new Map<string, typeof slots>()
  for (const mark of marks.toSorted((a, b) => b.pointCount - a.pointCount)) {
    const [x, y] = toScreen(mark.position)
    const [column, row] = [Math.floor(x / reach), Math.floor(y / reach)]
    const around = [-1, 0, 1].flatMap((right) =>
      [-1, 0, 1].flatMap((down) => cells.get(`${column + right} ${row + down}`) ?? []),
    )
    const covered = around.find(({ mark: other }) => {
      const [otherX, otherY] = toScreen(other.position)
      return Math.hypot(otherX - x, otherY - y) < ((sizeOf(mark) + sizeOf(other)) / 2 + GAP) * spread
    })
    if (covered) covered.mark = join(covered.mark, mark)
    else {
      const slot = { mark }
      slots.push(slot)
      const cell = `${column} ${row}`
      cells.set(cell, [...(cells.get(cell) ?? []), slot])
    }
  }
  const joined = slots.map(({ mark }) => mark)
  // A joined mark is larger and lies elsewhere, so it may overlap others.
  return joined.length < marks.length ? joinOverlapping(joined, toScreen, spread) : joined
}

/** Groups one set of points for every zoom of an outline. */
export class GeoClusterEngine {
  readonly #index: Supercluster<{ point: GeoPoint }, { sum: number }>
  readonly #outline: OutlineName
  readonly #spread: number

  constructor(points: GeoPoint[], { name, place }: Outline, radius: number) {
    this.#outline = name
    this.#spread = Math.max(1, radius / USUAL_RADIUS)
    this.#index = new Supercluster<{ point: GeoPoint }, { sum: number }>({
      radius,
      minZoom: WIDEST[name],
      maxZoom: mapZoomToClusterZoom(MAX_ZOOM, name),
      map: ({ point }) => ({ sum: point.value ?? 0 }),
      reduce: (cluster, { sum }) => {
        cluster.sum += sum
      },
    }).load(
      points.map((point) => ({
        type: 'Feature',
        properties: { point },
        geometry: { type: 'Point', coordinates: place(point.coord) },
      })),
    )
  }

  /**
   * Joins clusters that overlap on the map: the index splits them faster than the map grows, and doesn't know
   * the map's size.
   */
  getClusters(clusterZoom: number, degreePx: number): Pins {
    const toScreen = screenAt(clusterZoom, this.#outline, degreePx)
    const pins: Pins = { clusters: [], singles: [] }
    for (const { point, ...cluster } of joinOverlapping(
      this.#listMarks(clusterZoom),
      toScreen,
      this.#spread,
    )) {
      if (point) pins.singles.push(point)
      else pins.clusters.push({ ...cluster, pointCountAbbreviated: formatRowCount(cluster.pointCount) })
    }
    return pins
  }

  #listMarks(clusterZoom: number): Mark[] {
    const at = (zoom: number) => this.#index.getClusters([-180, -90, 180, 90], zoom)
    let features = at(WIDEST[this.#outline])
    for (let zoom = WIDEST[this.#outline] + 1; zoom <= clusterZoom; zoom++) {
      const finer = at(zoom)
      if (finer.length > MAX_PINS) break
      features = finer
    }
    return features.map(({ properties, geometry }) => {
      const [lon = 0, lat = 0] = geometry.coordinates
      const position: Pair = [lon, lat]
      return 'point' in properties
        ? { position, pointCount: 1, value: properties.point.value ?? 0, point: properties.point }
        : { position, pointCount: properties.point_count, value: properties.sum }
    })
  }
}
