import Supercluster from 'supercluster'
import type { GeoPoint } from '@/shared/insights/gazetteer/resolveCoordinatePoints'
import type { OutlineName } from '@/shared/insights/mapConfig'
import type { Outline, Pair } from '@/shared/insights/outlines/outline'
import { MAX_ZOOM } from './outlineView'

export interface Cluster {
  /** Among the outline's shapes. */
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
/** So many fill the whole map at zoom 1. */
const PINS_IN_VIEW = 70

export const mapZoomToClusterZoom = (zoom: number, outline: OutlineName): number =>
  Math.round((outline === 'us' ? 3 : 1) + 2.1 * Math.log2(Math.max(1, zoom)))

/** How wide an outline is to the clustering at zoom 1, and how its width is to its height. */
const NOMINAL = { us: { width: 730, aspect: 1.7 }, world: { width: 1024, aspect: 1.95 } }

/** On a smaller map clusters must reach further, or they cover each other. In steps: a new radius groups all anew. */
export const fitClusterRadius = (
  radius: number,
  outline: OutlineName,
  width: number,
  height: number,
): number => {
  const nominal = NOMINAL[outline]
  const shrunk = nominal.width / Math.min(width, height * nominal.aspect)
  return radius * Math.min(4, Math.max(1, Math.round(shrunk * 2) / 2))
}

/** Groups one set of points for every zoom of an outline. */
export class GeoClusterEngine {
  readonly #index: Supercluster<{ point: GeoPoint }, { sum: number }>
  readonly #widestZoom: number

  constructor(points: GeoPoint[], { name, place }: Outline, radius: number) {
    this.#widestZoom = mapZoomToClusterZoom(1, name)
    this.#index = new Supercluster<{ point: GeoPoint }, { sum: number }>({
      radius,
      minZoom: this.#widestZoom,
      maxZoom: mapZoomToClusterZoom(MAX_ZOOM, name),
      map: ({ point }) => ({ sum: point.value }),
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

  /** Clusters fall apart faster than the map grows. Where that would bury it in marks, they hold together longer. */
  getClusters(clusterZoom: number): Pins {
    const at = (zoom: number) => this.#index.getClusters([-180, -90, 180, 90], zoom)
    const room = Math.min(MAX_PINS, PINS_IN_VIEW * 2 ** (clusterZoom - this.#widestZoom))
    let features = at(this.#widestZoom)
    for (let zoom = this.#widestZoom + 1; zoom <= clusterZoom; zoom++) {
      const finer = at(zoom)
      if (finer.length > room) break
      features = finer
    }
    const pins: Pins = { clusters: [], singles: [] }
    for (const { properties, geometry } of features) {
      if ('point' in properties) {
        pins.singles.push(properties.point)
        continue
      }
      const [lon = 0, lat = 0] = geometry.coordinates
      pins.clusters.push({
        position: [lon, lat],
        pointCount: properties.point_count,
        pointCountAbbreviated: String(properties.point_count_abbreviated),
        value: properties.sum,
      })
    }
    return pins
  }
}
