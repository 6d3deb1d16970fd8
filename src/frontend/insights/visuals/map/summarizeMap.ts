/*
 * Reduces a map's result to a table of at most 15 rows. Regions take precedence over points, and
 * with neither there is no table. What was cut off is counted in `leftOut`.
 */
import type { ExportSummaryTable } from '@/shared/exports/insightExport'
import { type GeoAggregateResult, largestFirst } from '@/shared/insights/engine/geo/geoData'
import { formatInsightNumber } from '@/shared/insights/numbers/formatInsightNumber'

const TOP = 15

/** The table that exports print beside a map. */
export const summarizeMap = (
  { regions, points, valueLabel, valueFormat, isAdditive }: GeoAggregateResult,
  locationField = 'Region',
): ExportSummaryTable | null => {
  const write = (value: number | null) => formatInsightNumber(value, valueFormat)
  if (regions.length > 0) {
    // Sums over all regions, not just the printed ones, with a missing value as 0. The value total
    // stays blank unless the measure is additive, since a sum of averages, say, means nothing.
    const total = (member: 'value' | 'count') =>
      regions.reduce((sum, region) => sum + (region[member] ?? 0), 0)
    return {
      title: 'Top Mapped Regions',
      headers: [locationField, valueLabel, 'Records'],
      rows: regions
        .slice(0, TOP)
        .map(({ displayName, value, count }) => [displayName, write(value), count.toLocaleString()]),
      totalsRow: [
        `Total (${regions.length} regions)`,
        isAdditive ? write(total('value')) : '',
        total('count').toLocaleString(),
      ],
      leftOut: { rows: Math.max(0, regions.length - TOP), columns: 0 },
    }
  }
  if (points.length === 0) return null
  // Points are sorted here, in a copy, while regions are printed in the order they come.
  return {
    title: 'Top Mapped Locations',
    headers: ['Location', 'Latitude', 'Longitude', valueLabel],
    rows: points
      .toSorted(largestFirst)
      .slice(0, TOP)
      .map(({ label, coord, value }) => [label, coord.lat.toFixed(4), coord.lon.toFixed(4), write(value)]),
    leftOut: { rows: Math.max(0, points.length - TOP), columns: 0 },
  }
}
