/*
 * Builds the HTML strings shown when the pointer rests on a region, a hotspot, a cluster or a
 * point. The shared markup helpers make the single lines, and the label and number format come
 * from the aggregated result, so that all values read alike. Values that can't be added up are
 * left out where a mark stands for several points.
 */
import {
  TOOLTIP_DIVIDER,
  tooltipDetail,
  tooltipHeader,
  tooltipNote,
  tooltipRow,
} from '@/frontend/insights/charts/option/tooltipMarkup'
import type { HeatmapCell } from '@/shared/insights/engine/geo/aggregateHeatmapCells'
import type { GeoAggregateResult, GeoRegion } from '@/shared/insights/engine/geo/geoData'
import { cellLabel } from '@/shared/insights/engine/values/cells'
import type { GeoCoordinate } from '@/shared/insights/gazetteer/geoCoordinate'
import type { GeoPoint } from '@/shared/insights/gazetteer/resolveCoordinatePoints'
import { formatInsightNumber } from '@/shared/insights/numbers/formatInsightNumber'
import type { Cluster } from './outline/clusters'

type ValueNaming = Pick<GeoAggregateResult, 'valueLabel' | 'valueFormat' | 'isAdditive'>

const box = (...lines: string[]) => `<div class="min-w-40">${lines.join('')}</div>`

const valueRow = (value: number | null, { valueLabel, valueFormat }: ValueNaming) =>
  tooltipRow({ label: valueLabel, value: formatInsightNumber(value, valueFormat) })

/**
 * The sign turns into a letter, so the number is shown without it: a latitude of -33.8688 with 3
 * decimals reads "33.869° S". Zero counts as north and east.
 */
const coordinates = ({ lat, lon }: GeoCoordinate, decimals: number) => {
  const degrees = (value: number, side: string) => `${Math.abs(value).toFixed(decimals)}° ${side}`
  return tooltipNote(`${degrees(lat, lat >= 0 ? 'N' : 'S')}, ${degrees(lon, lon >= 0 ? 'E' : 'W')}`)
}

/**
 * Without a region there are no rows to describe, so `name`, the name of the shape itself, serves
 * as the header.
 */
export const regionTooltip = (name: string, region: GeoRegion | undefined, naming: ValueNaming): string =>
  region
    ? box(
        tooltipHeader(region.displayName),
        valueRow(region.value, naming),
        tooltipDetail('Records', region.count.toLocaleString()),
      )
    : tooltipHeader(name) + tooltipNote('No matching rows')

export const hotspotTooltip = ({ coord, weight }: HeatmapCell, naming: ValueNaming): string =>
  box(
    tooltipHeader('Concentration Hotspot'),
    coordinates(coord, 3),
    naming.isAdditive ? valueRow(weight, naming) : '',
  )

/**
 * A cluster's value is the sum over its points. Where values don't add up, the empty string takes
 * the place of the row and leaves no trace in the joined box.
 */
export const clusterTooltip = ({ pointCount, value }: Cluster, naming: ValueNaming): string =>
  box(
    tooltipHeader(`Cluster · ${pointCount.toLocaleString()} points`),
    naming.isAdditive ? valueRow(value, naming) : '',
    tooltipNote('Click cluster to zoom in'),
  )

/** `color` is that of its colour group. */
export const pointTooltip = (point: GeoPoint, naming: ValueNaming, color: string | undefined): string => {
  // The empty default gives no details, and then the divider is left out too.
  const { label, coord, value, colorGroup, tooltipValues = {} } = point
  const details = Object.entries(tooltipValues).map(([name, cell]) => tooltipDetail(name, cellLabel(cell)))
  return box(
    tooltipHeader(label),
    coordinates(coord, 4),
    valueRow(value, naming),
    colorGroup ? tooltipDetail('Category', colorGroup, color) : '',
    details.length > 0 ? TOOLTIP_DIVIDER + details.join('') : '',
  )
}
