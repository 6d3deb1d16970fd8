import type { GeoCoordinate } from '@/shared/insights/gazetteer/geoCoordinate'
import type { GeoPoint } from '@/shared/insights/gazetteer/resolveCoordinatePoints'
import type { OutlineName } from '@/shared/insights/mapConfig'
import type { ValueFormat } from '@/shared/insights/valueFormat'

/** Rows, as a map draws them. */
export interface GeoAggregateResult {
  resolvedScope: OutlineName
  /** One for each row with a coordinate, or else one for each spot that regions name. */
  points: GeoPoint[]
  /** The named places, the largest value first. */
  regions: GeoRegion[]
  /** Pins above the regions; empty unless they were asked for. */
  overlayPoints: GeoPoint[]
  minValue: number
  maxValue: number
  matchedRowCount: number
  unmatchedRowCount: number
  /** The most frequent first. */
  unmatched: UnmatchedValue[]
  filteredRowCount: number
  valueLabel: string
  /** The values of several places have a total. */
  isAdditive: boolean
  valueFormat?: ValueFormat
}

export interface GeoRegion {
  /** For countries and states, the name of their shape in the outline. */
  canonicalName: string
  displayName: string
  coord: GeoCoordinate
  /** Null where the measure has no value. */
  value: number | null
  count: number
  /** The colour label that most of its rows have. */
  colorGroup?: string
  isUs: boolean
}

interface UnmatchedValue {
  rawValue: string
  count: number
  reason: string
}

/** Those without a value come last. */
export const largestFirst = (a: { value: number | null }, b: { value: number | null }): number =>
  a.value === b.value ? 0 : (b.value ?? Number.NEGATIVE_INFINITY) - (a.value ?? Number.NEGATIVE_INFINITY)

/** The pins where there are some above the regions, else the points. */
export const getActivePoints = ({ points, overlayPoints }: GeoAggregateResult): GeoPoint[] =>
  overlayPoints.length > 0 ? overlayPoints : points

/** In the order in which they are met. */
export const listColorGroups = (data: GeoAggregateResult): string[] => [
  ...new Set(getActivePoints(data).flatMap(({ colorGroup }) => colorGroup || [])),
]
