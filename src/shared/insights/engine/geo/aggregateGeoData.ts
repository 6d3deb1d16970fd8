/*
 * Turns rows into what a map draws: points, regions, pins above them, a value range and a list of
 * what found no place. `aggregateGeoData` filters the rows, reads the first measure and creates
 * one tally, which `place` passes on to be filled. Point modes use coordinates when their fields
 * are set; otherwise rows gather in one bucket per named place. Buckets keep their accumulators
 * open, so those at one spot can be merged for the points while the regions stay apart.
 */
import type { RowValues } from '@/shared/data/cellValue'
import { getOrMake } from '@/shared/getOrMake'
import { cellReader } from '@/shared/grid/rows/cellText'
import { groupBy } from '@/shared/groupBy'
import { type Measure, readMeasures } from '@/shared/insights/engine/chart/readMeasures'
import {
  type AggregateAccumulator,
  finalizeAccumulator,
  mergeAccumulators,
} from '@/shared/insights/engine/rows/accumulator'
import { filterRows } from '@/shared/insights/engine/rows/filterRows'
import { cellLabel } from '@/shared/insights/engine/values/cells'
import type { LocationRole } from '@/shared/insights/fieldOverride'
import { findPlaceOfRow } from '@/shared/insights/gazetteer/findPlaceOfRow'
import { isCoordinateInUs } from '@/shared/insights/gazetteer/geoCoordinate'
import type { LocationMatch } from '@/shared/insights/gazetteer/locationMatch'
import { findListCountry } from '@/shared/insights/gazetteer/resolveCity'
import {
  type GeoPoint,
  resolveCoordinatePoints,
  textReader,
  trackUnmatched,
  type UnmatchedTally,
} from '@/shared/insights/gazetteer/resolveCoordinatePoints'
import type { InsightEncoding } from '@/shared/insights/insightEncoding'
import type { InsightFilter } from '@/shared/insights/insightFilter'
import type { MapPlacing, OutlineName } from '@/shared/insights/mapConfig'
import { measureRange } from '@/shared/insights/numbers/numberScale'
import { type GeoAggregateResult, type GeoRegion, largestFirst } from './geoData'

type Placed = Pick<
  GeoAggregateResult,
  'resolvedScope' | 'points' | 'regions' | 'overlayPoints' | 'matchedRowCount'
>

/**
 * The running state of one place. Its accumulator is finalized late because `joinPlaces` may still
 * merge it, and an average of finished averages would ignore how many rows stand behind each.
 */
interface PlaceBucket {
  place: LocationMatch
  accumulator: AggregateAccumulator
  count: number
  /**
   * Rows per colour. Rows without a colour are left out, so the sum can be below `count`.
   */
  colorCounts: Map<string, number>
}

const OUTSIDE = 'Not in the United States'

/** Looks up each spelling once, as many rows name few places. A text says why a row has no place. */
const placeReader = (rows: RowValues[], locationField: string, role: LocationRole, config: MapPlacing) => {
  const readPlace = cellReader(locationField)
  // A neighbouring column is read only if it is set and listed for this role. For 'country' none
  // is, so a state beside a country's name changes nothing.
  const readBeside = (field: string | undefined, roles: LocationRole[]) =>
    field !== undefined && roles.includes(role) ? cellReader(field) : undefined
  const readState = readBeside(config.disambiguateStateField, ['city', 'postal_code'])
  const readCountry = readBeside(config.disambiguateCountryField, ['state', 'city', 'postal_code'])
  const readCity = readBeside(config.disambiguateCityField, ['postal_code'])
  const isAlone = !readState && !readCountry && !readCity
  // A country's cities tell which one it is, in whatever language its name is written.
  const lists = role === 'city' ? groupBy(rows, (row) => readCountry?.(row)) : []
  // Without a country column each city row reads as undefined, so the whole list is judged as one
  // group, and `get(undefined)` finds its answer below.
  const listCountries = new Map(
    [...lists].map(([country, rows]) => [country, findListCountry(rows.map(readPlace))]),
  )
  const known = new Map<unknown, LocationMatch | string>()
  return (row: RowValues): LocationMatch | string => {
    const value = readPlace(row)
    const country = readCountry?.(row)
    const beside = {
      state: readState?.(row),
      country,
      city: readCity?.(row),
      listCountry: listCountries.get(country),
    }
    // Alone, the cell is key enough, since what stands beside it is the same for every row.
    // Otherwise the neighbours must join the key, or Portland in ME would get the answer found for
    // Portland in OR.
    const key = isAlone ? value : JSON.stringify([value, beside])
    return getOrMake(known, key, () => findPlaceOfRow(value, role, beside))
  }
}

const toRegion = ({ place, accumulator, count, colorCounts }: PlaceBucket, measure: Measure): GeoRegion => {
  const { canonicalName, displayName, coord, isUs } = place
  // The colour with the most rows. The sort is stable and the map keeps insertion order, so rows
  // of A, B, B, A give A. Without colours the property is left out.
  const [colorGroup] = [...colorCounts].sort(([, a], [, b]) => b - a)[0] ?? []
  const value = finalizeAccumulator(accumulator, measure.aggregation)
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

/** Places at one spot, such as a town's ZIP codes, are one point: they would hide each other. */
const joinPlaces = (buckets: PlaceBucket[], measure: Measure): PlaceBucket[] => {
  // Only exactly equal coordinates join; near neighbours stay apart.
  const spots = groupBy(buckets, ({ place: { coord } }) => `${coord.lat} ${coord.lon}`)
  return [...spots.values()].flatMap(([first, ...others]) => {
    if (!first || others.length === 0) return first ?? []
    const displayName = `${first.place.displayName} and ${others.length} more`
    // Merging into a fresh accumulator leaves those of the buckets as they are, so the regions
    // don't depend on which list is made first.
    const accumulator = measure.start()
    const colorCounts = new Map<string, number>()
    let count = 0
    for (const bucket of [first, ...others]) {
      mergeAccumulators(accumulator, bucket.accumulator)
      count += bucket.count
      for (const [color, rows] of bucket.colorCounts)
        colorCounts.set(color, (colorCounts.get(color) ?? 0) + rows)
    }
    return { place: { ...first.place, displayName }, accumulator, count, colorCounts }
  })
}

const toPoint = ({ canonicalName, displayName, isUs, ...shared }: GeoRegion): GeoPoint => ({
  id: `geo-${canonicalName}`,
  label: displayName,
  regionName: canonicalName,
  ...shared,
})

/** The United States alone if every place lies there. Their states and ZIP codes can be drawn nowhere else. */
const resolveScope = (
  { scope = 'auto', locationRole }: MapPlacing,
  usCount: number,
  matchedCount: number,
): OutlineName => {
  // A fixed scope other than 'us' draws the world, so 'europe' does too.
  if (scope !== 'auto') return scope === 'us' ? 'us' : 'world'
  if (locationRole === 'country') return 'world'
  if (locationRole === 'postal_code') return 'us'
  // For states one US place is enough: Texas beside Ontario gives 'us'. Otherwise all must lie
  // there. The test for more than 0 matters without matches, where 0 equals 0 and would pick the
  // US.
  return usCount > 0 && (locationRole === 'state' || usCount === matchedCount) ? 'us' : 'world'
}

/** Rows at their own coordinates. */
const placePoints = (
  rows: RowValues[],
  encoding: InsightEncoding,
  { latField, lonField, ...config }: MapPlacing,
  tally: UnmatchedTally,
): Placed | undefined => {
  // Undefined, unlike an empty result, sends `place` on to the names.
  if (!latField || !lonField) return undefined
  const { points, usCount, matchedRowCount } = resolveCoordinatePoints(
    rows,
    latField,
    lonField,
    encoding,
    tally,
  )
  const resolvedScope = resolveScope(config, usCount, matchedRowCount)
  // What this drops goes to the tally, and the matched count is taken from what remains.
  const shown = resolvedScope === 'us' ? points.filter(({ coord }) => isCoordinateInUs(coord)) : points
  if (shown.length < points.length)
    for (const { label, coord } of points) if (!isCoordinateInUs(coord)) trackUnmatched(tally, label, OUTSIDE)
  return { resolvedScope, points: shown, regions: [], overlayPoints: [], matchedRowCount: shown.length }
}

/** Rows gathered by the places that they name. */
const placeRegions = (
  rows: RowValues[],
  encoding: InsightEncoding,
  measure: Measure,
  config: MapPlacing,
  tally: UnmatchedTally,
): Placed | undefined => {
  const { locationField, locationRole } = config
  if (!locationField || !locationRole) return undefined
  const findPlace = placeReader(rows, locationField, locationRole, config)
  const readName = cellReader(locationField)
  const readColor = textReader(encoding.color)
  const buckets = new Map<string, PlaceBucket>()
  for (const row of rows) {
    // A string is the reason why the row has no place. Such a row is tallied under its cell's
    // label and gets no bucket.
    const place = findPlace(row)
    if (typeof place === 'string') {
      trackUnmatched(tally, cellLabel(readName(row)), place)
      continue
    }
    const bucket = getOrMake(buckets, place.canonicalName, () => ({
      place,
      accumulator: measure.start(),
      count: 0,
      colorCounts: new Map(),
    }))
    // The row is counted even if its measure holds no number: a lone 'none' ends as a region with
    // count 1 and a null value.
    measure.add(bucket.accumulator, row)
    bucket.count++
    const color = readColor(row)
    if (color !== undefined) bucket.colorCounts.set(color, (bucket.colorCounts.get(color) ?? 0) + 1)
  }
  const places = [...buckets.values()]
  const inUs = places.filter(({ place }) => place.isUs)
  // Compares places, not rows: nine rows in Chicago and one in Tokyo are 1 of 2, so the world is
  // drawn.
  const resolvedScope = resolveScope(config, inUs.length, places.length)
  const shown = resolvedScope === 'us' ? inUs : places
  // Whole buckets move to the tally with their row counts, under the display name and not the
  // spelling in the cell.
  if (shown.length < places.length)
    for (const { place, count } of places)
      if (!place.isUs) trackUnmatched(tally, place.displayName, OUTSIDE, count)
  const listRegions = (all: PlaceBucket[]) =>
    all.map((bucket) => toRegion(bucket, measure)).sort(largestFirst)
  return {
    resolvedScope,
    regions: listRegions(shown),
    points: listRegions(joinPlaces(shown, measure)).map(toPoint),
    overlayPoints: [],
    matchedRowCount: shown.reduce((sum, { count }) => sum + count, 0),
  }
}

const place = (
  rows: RowValues[],
  encoding: InsightEncoding,
  measure: Measure,
  config: MapPlacing,
  tally: UnmatchedTally,
): Placed => {
  const { mode, latField, lonField, pinOverlay } = config
  // A row that is counted is worth one, whatever number stands in the counted column.
  const perRow = measure.aggregation.startsWith('COUNT') ? { ...encoding, y: [] } : encoding
  const showsPoints = mode === 'points' || mode === 'clusters' || mode === 'heatmap'
  // The fallback to names depends on the configured fields, not on success: if they are set but no
  // coordinate can be used, the map stays without points.
  const placed =
    (showsPoints ? placePoints(rows, perRow, config, tally) : undefined) ??
    placeRegions(rows, encoding, measure, config, tally)
  if (!placed) {
    const resolvedScope = resolveScope(config, 0, 0)
    return { resolvedScope, points: [], regions: [], overlayPoints: [], matchedRowCount: 0 }
  }
  // The overlay's own field wins for each axis, and the map's field fills in where it has none.
  const pinLat = pinOverlay?.latField ?? latField
  const pinLon = pinOverlay?.lonField ?? lonField
  // Pins need regions below them, so a map already placed by coordinates gets none.
  const hasPins = placed.regions.length > 0 && (mode === 'choropleth_with_pins' || pinOverlay?.enabled)
  if (!hasPins || !pinLat || !pinLon) return placed
  // The pins get a tally of their own that is thrown away. Their rows are already accounted for by
  // region, and a bad coordinate must not list them as unmatched as well.
  return { ...placed, overlayPoints: resolveCoordinatePoints(rows, pinLat, pinLon, perRow, new Map()).points }
}

const findValueRange = (points: GeoPoint[]) => {
  const { min, max } = measureRange(points.map(({ value }) => value))
  // If the minimum isn't at or below the maximum, 0 to 0 stands in.
  return min <= max ? { minValue: min, maxValue: max } : { minValue: 0, maxValue: 0 }
}

/** Rows as points at their coordinates, or gathered by the places they name; and what couldn't be placed. */
export const aggregateGeoData = (
  rows: RowValues[],
  encoding: InsightEncoding,
  filters: InsightFilter[],
  mapConfig: MapPlacing,
): GeoAggregateResult => {
  const filtered = filterRows(rows, filters)
  const [measure] = readMeasures(encoding)
  const tally: UnmatchedTally = new Map()
  const placed = place(filtered, encoding, measure, mapConfig, tally)
  // Must follow `place`, which fills the tally.
  const unmatched = [...tally]
    .map(([rawValue, entry]) => ({ rawValue, ...entry }))
    .sort((a, b) => b.count - a.count)
  // The range comes from the points, not the regions: two ZIP codes of 1000 at one spot make a
  // point of 2000, above either region.
  return {
    ...placed,
    ...findValueRange(placed.points),
    unmatched,
    unmatchedRowCount: unmatched.reduce((sum, { count }) => sum + count, 0),
    filteredRowCount: filtered.length,
    valueLabel: measure.name,
    isAdditive: measure.aggregation === 'SUM' || measure.aggregation === 'COUNT',
    ...(measure.format && { valueFormat: measure.format }),
  }
}
