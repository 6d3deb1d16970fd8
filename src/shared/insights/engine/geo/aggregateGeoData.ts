import type { RowValues } from '@/shared/data/cellValue'
import { cellReader } from '@/shared/grid/rows/cellText'
import { type Measure, readMeasures } from '@/shared/insights/engine/chart/readMeasures'
import { type AggregateAccumulator, finalizeAccumulator } from '@/shared/insights/engine/rows/accumulator'
import { filterRows } from '@/shared/insights/engine/rows/filterRows'
import { cellLabel } from '@/shared/insights/engine/values/cells'
import type { LocationRole } from '@/shared/insights/fieldOverride'
import { findPlaceOfRow } from '@/shared/insights/gazetteer/findPlaceOfRow'
import type { LocationMatch } from '@/shared/insights/gazetteer/locationMatch'
import {
  type GeoPoint,
  resolveCoordinatePoints,
  textReader,
  trackUnmatched,
  type UnmatchedTally,
} from '@/shared/insights/gazetteer/resolveCoordinatePoints'
import type { InsightEncoding } from '@/shared/insights/insightEncoding'
import type { InsightFilter } from '@/shared/insights/insightFilter'
import type { MapConfig, OutlineName } from '@/shared/insights/mapConfig'
import type { GeoAggregateResult, GeoRegion } from './geoData'

interface Placed
  extends Pick<GeoAggregateResult, 'points' | 'regions' | 'overlayPoints' | 'matchedRowCount'> {
  usCount: number
}

interface PlaceBucket {
  place: LocationMatch
  accumulator: AggregateAccumulator
  count: number
  colorCounts: Map<string, number>
}

const NOTHING_PLACED: Placed = { points: [], regions: [], overlayPoints: [], matchedRowCount: 0, usCount: 0 }

/** From this share of rows in the United States on, the map shows only that country. */
const US_SHARE = 0.85

/** Looks up each spelling once, as many rows name few places. A text says why a row has no place. */
const placeReader = (locationField: string, role: LocationRole, config: MapConfig) => {
  const { disambiguateStateField: stateField, disambiguateCountryField: countryField } = config
  const readPlace = cellReader(locationField)
  const readState = role === 'city' && stateField ? cellReader(stateField) : undefined
  const readCountry = role !== 'country' && countryField ? cellReader(countryField) : undefined
  const known = new Map<unknown, LocationMatch | string>()
  return (row: RowValues): LocationMatch | string => {
    const value = readPlace(row)
    const beside = { state: readState?.(row), country: readCountry?.(row) }
    const key = readState || readCountry ? JSON.stringify([value, beside]) : value
    const found = known.get(key) ?? findPlaceOfRow(value, role, beside)
    known.set(key, found)
    return found
  }
}

const toRegion = ({ place, accumulator, count, colorCounts }: PlaceBucket, measure: Measure): GeoRegion => {
  const { canonicalName, displayName, coord, isUs } = place
  const [colorGroup] = [...colorCounts].sort(([, a], [, b]) => b - a)[0] ?? []
  const value = finalizeAccumulator(accumulator, measure.aggregation) ?? 0
  return {
    canonicalName,
    displayName,
    coord,
    value,
    count,
    isUs,
    ...(colorGroup !== undefined && { colorGroup }),
  }
}

const toPoint = ({ canonicalName, displayName, isUs, ...shared }: GeoRegion): GeoPoint => ({
  id: `geo-${canonicalName}`,
  label: displayName,
  regionName: canonicalName,
  ...shared,
})

const place = (
  rows: RowValues[],
  encoding: InsightEncoding,
  measure: Measure,
  config: MapConfig,
  tally: UnmatchedTally,
): Placed => {
  const { mode, latField, lonField, locationField, locationRole, pinOverlay } = config
  // A row that is counted is worth one, whatever number stands in the counted column.
  const perRow = measure.aggregation.startsWith('COUNT') ? { ...encoding, y: [] } : encoding
  if ((mode === 'points' || mode === 'clusters' || mode === 'heatmap') && latField && lonField) {
    return { ...NOTHING_PLACED, ...resolveCoordinatePoints(rows, latField, lonField, perRow, tally) }
  }
  if (!locationField || !locationRole) return NOTHING_PLACED

  const findPlace = placeReader(locationField, locationRole, config)
  const readName = cellReader(locationField)
  const readColor = textReader(encoding.color)
  const buckets = new Map<string, PlaceBucket>()
  let matchedRowCount = 0
  let usCount = 0
  for (const row of rows) {
    const place = findPlace(row)
    if (typeof place === 'string') {
      trackUnmatched(tally, cellLabel(readName(row)), place)
      continue
    }
    matchedRowCount++
    if (place.isUs) usCount++
    let bucket = buckets.get(place.canonicalName)
    if (!bucket) {
      bucket = { place, accumulator: measure.start(), count: 0, colorCounts: new Map() }
      buckets.set(place.canonicalName, bucket)
    }
    measure.add(bucket.accumulator, row)
    bucket.count++
    const color = readColor(row)
    if (color !== undefined) bucket.colorCounts.set(color, (bucket.colorCounts.get(color) ?? 0) + 1)
  }
  const regions = [...buckets.values()]
    .map((bucket) => toRegion(bucket, measure))
    .sort((a, b) => b.value - a.value)

  const pinLat = pinOverlay?.latField ?? latField
  const pinLon = pinOverlay?.lonField ?? lonField
  const overlayPoints =
    (mode === 'choropleth_with_pins' || pinOverlay?.enabled) && pinLat && pinLon
      ? resolveCoordinatePoints(rows, pinLat, pinLon, perRow, new Map()).points
      : []
  return { regions, points: regions.map(toPoint), overlayPoints, matchedRowCount, usCount }
}

const resolveScope = ({ scope = 'auto', locationRole }: MapConfig, placed: Placed): OutlineName => {
  if (scope !== 'auto') return scope === 'us' ? 'us' : 'world'
  if (locationRole === 'country') return 'world'
  if (locationRole === 'postal_code') return 'us'
  return placed.usCount / placed.matchedRowCount >= US_SHARE ? 'us' : 'world'
}

const findValueRange = (points: GeoPoint[]) => {
  let [minValue, maxValue] = [Number.POSITIVE_INFINITY, Number.NEGATIVE_INFINITY]
  for (const { value } of points) {
    if (!Number.isFinite(value)) continue
    minValue = Math.min(minValue, value)
    maxValue = Math.max(maxValue, value)
  }
  return minValue <= maxValue ? { minValue, maxValue } : { minValue: 0, maxValue: 0 }
}

/** Rows as points at their coordinates, or gathered by the places they name; and what couldn't be placed. */
export const aggregateGeoData = (
  rows: RowValues[],
  encoding: InsightEncoding,
  filters: InsightFilter[],
  mapConfig: MapConfig,
): GeoAggregateResult => {
  const filtered = filterRows(rows, filters)
  const [measure] = readMeasures(encoding)
  const tally: UnmatchedTally = new Map()
  const placed = place(filtered, encoding, measure, mapConfig, tally)
  const { usCount, ...marks } = placed
  const unmatched = [...tally]
    .map(([rawValue, entry]) => ({ rawValue, ...entry }))
    .sort((a, b) => b.count - a.count)
  return {
    ...marks,
    ...findValueRange(placed.points),
    resolvedScope: resolveScope(mapConfig, placed),
    unmatched,
    unmatchedRowCount: unmatched.reduce((sum, { count }) => sum + count, 0),
    filteredRowCount: filtered.length,
    valueLabel: measure.name,
    ...(measure.format && { valueFormat: measure.format }),
  }
}
