/*
 * Gathers map points into weighted grid cells and derives the ends of the heat scale. Points are
 * binned by rounded coordinates, summed, and divided by their weight at the end.
 */
import type { GeoCoordinate } from '@/shared/insights/gazetteer/geoCoordinate'
import type { GeoPoint } from '@/shared/insights/gazetteer/resolveCoordinatePoints'
import type { OutlineName } from '@/shared/insights/mapConfig'

export interface HeatmapCell {
  /** The weighted middle of its points. */
  coord: GeoCoordinate
  weight: number
  count: number
}

interface HeatmapCellsResult {
  cells: HeatmapCell[]
  minWeight: number
  maxWeight: number
  /** Where the colour scale ends, so that a few outliers don't make all else pale. */
  p95Weight: number
}

/**
 * Above 1500 points the world gets larger cells than the US; below that the outline doesn't
 * matter.
 */
const cellDegrees = (pointCount: number, scope: OutlineName): number => {
  if (pointCount > 10_000) return scope === 'world' ? 0.45 : 0.16
  if (pointCount > 1500) return scope === 'world' ? 0.28 : 0.1
  return 0.05
}

/** Points gathered on a grid that is the coarser the more there are. */
export const aggregateHeatmapCells = (points: GeoPoint[], scope: OutlineName): HeatmapCellsResult => {
  const size = cellDegrees(points.length, scope)
  const bins = new Map<string, GeoCoordinate & { weight: number; count: number }>()
  for (const point of points) {
    const { lon, lat } = point.coord
    const count = Math.max(1, point.count)
    // A null, zero or negative value falls back to the row count, at least 1, so no such point
    // brings a zero divisor.
    const weight = point.value !== null && point.value > 0 ? point.value : count
    const key = `${Math.round(lon / size)}:${Math.round(lat / size)}`
    const bin = bins.get(key) ?? { lon: 0, lat: 0, weight: 0, count: 0 }
    // Holds weighted sums, not coordinates, until the division below.
    bin.lon += lon * weight
    bin.lat += lat * weight
    bin.weight += weight
    bin.count += count
    bins.set(key, bin)
  }
  const cells = [...bins.values()].map(({ lon, lat, weight, count }) => ({
    coord: { lon: lon / weight, lat: lat / weight },
    weight,
    count,
  }))
  // A typed array sorts by number without a comparator.
  const weights = Float64Array.from(cells, ({ weight }) => weight).sort()
  const minWeight = weights[0] ?? 0
  const greatest = weights.at(-1) ?? 0
  const p95 = weights[Math.floor(0.95 * weights.length)] ?? greatest
  // Both upper ends stay at least 1 above the minimum, so equal weights still leave a span: one
  // cell of weight 1 ends at 2.
  return {
    cells,
    minWeight,
    maxWeight: Math.max(greatest, minWeight + 1),
    p95Weight: Math.max(p95 > minWeight ? p95 : greatest, minWeight + 1),
  }
}
