import { createRequire } from 'node:module'
import { feature } from 'topojson-client'
import { representativePoint } from './representativePoint.mjs'

/**
 * @import { GeometryCollection, Topology } from 'topojson-specification'
 * @import { Point, Ring } from './representativePoint.mjs'
 */

const require = createRequire(import.meta.url)

/**
 * The regions of a map that the program draws, with the names that it knows them by.
 * @param {string} file
 * @param {string} layer
 * @returns {{ id: string, name: string, centroid: Point }[]}
 */
export const readOutlines = (file, layer) => {
  /** @type {Topology<Record<string, GeometryCollection<{ name: string }>>>} */
  const topology = require(file)
  const regions = topology.objects[layer]
  if (!regions) throw new Error(`${file} has no ${layer}.`)
  return feature(topology, regions).features.map(({ id, properties: { name }, geometry }) => {
    const polygons =
      geometry.type === 'Polygon'
        ? [geometry.coordinates]
        : geometry.type === 'MultiPolygon'
          ? geometry.coordinates
          : []
    const rings = polygons.map(([outer = []]) => outer.map(([x = 0, y = 0]) => /** @type {Point} */ ([x, y])))
    return { id: String(id ?? ''), name, centroid: representativePoint(rings) }
  })
}
