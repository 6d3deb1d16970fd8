import type { ScatterSeriesOption } from 'echarts/charts'
import { mixColors } from '@/frontend/insights/charts/colors/mixColors'
import { MONO_FAMILY } from '@/frontend/insights/charts/option/fontFamilies'
import { colorWithAlpha } from '@/frontend/insights/charts/theme/colorWithAlpha'
import type { MapLook } from '@/frontend/insights/visuals/map/mapLook'
import { clusterTooltip, pointTooltip } from '@/frontend/insights/visuals/map/mapTooltips'
import { getContrastingTextColor } from '@/shared/appearance/contrast'
import type { GeoAggregateResult } from '@/shared/insights/engine/geo/geoData'
import type { GeoPoint } from '@/shared/insights/gazetteer/resolveCoordinatePoints'
import { formatInsightNumber } from '@/shared/insights/numbers/formatInsightNumber'
import type { Outline, Pair } from '@/shared/insights/outlines/outline'
import { type Cluster, MAX_PINS, PIN_SIZE, type Pins, sizeOfCluster } from './clusters'

export interface MapDrawing {
  geoData: GeoAggregateResult
  look: MapLook
  outline: Outline
  /** Where things lie in pixels, but for the part of the map that is in sight. */
  toScreen: (position: Pair) => Pair
  /** The map is so small that bubbles of the usual size would cover it. */
  isSmall?: boolean
}

/** Tells a click on a cluster from one on another mark. */
export const CLUSTERS_ID = 'clusters'

/** A series is handed only places and sizes: the library copies them at every step of a drag. */
export const tooltipOver = <Mark>(marks: Mark[], describe: (mark: Mark) => string) => ({
  show: true,
  formatter: ({ dataIndex }: { dataIndex: number }) => {
    const mark = marks[dataIndex]
    return mark ? describe(mark) : ''
  },
})

export const ON_MAP = { type: 'scatter', coordinateSystem: 'geo', progressive: 0 } as const

const DIGIT_WIDTH_EM = 0.6
const BUBBLE_ALPHA = 0.86
/** Pixels to a figure that has no room in its bubble. */
const BESIDE_BUBBLE = 2

const figureOn = (color: string) =>
  ({
    position: 'inside',
    color: getContrastingTextColor(color),
    fontFamily: MONO_FAMILY,
    fontWeight: 700,
  }) as const

/** A series for each colour group, which the legend switches, and one for the points without. */
const seriesByGroup = (
  points: GeoPoint[],
  plain: { name: string; color: string },
  { geoData, look }: MapDrawing,
  draw: (points: GeoPoint[], color: string) => ScatterSeriesOption,
): ScatterSeriesOption[] => {
  const groups = new Map<string, GeoPoint[]>([...look.groupColors.keys(), ''].map((group) => [group, []]))
  for (const point of points) (groups.get(point.colorGroup ?? '') ?? groups.get(''))?.push(point)
  return [...groups].map(([group, members]) => {
    const color = look.groupColors.get(group)
    return {
      ...ON_MAP,
      id: `${plain.name}/${group}`,
      name: group || plain.name,
      tooltip: tooltipOver(members, (point) => pointTooltip(point, geoData, color)),
      ...draw(members, color ?? plain.color),
    }
  })
}

/** A longitude: further east, the map's edge would cut a figure to the right of its bubble. */
const NEAR_EASTERN_EDGE = 110

export const bubbleSeries = (drawing: MapDrawing): ScatterSeriesOption[] => {
  const { geoData, look, outline, toScreen, isSmall } = drawing
  const { points, minValue, maxValue, valueLabel, valueFormat } = geoData
  const borderColor = look.theme.workspaceBg
  const beside = {
    distance: BESIDE_BUBBLE,
    color: look.theme.textPrimary,
    textBorderColor: borderColor,
    textBorderWidth: 2.5,
  } as const
  const measure = ({ coord, value }: GeoPoint) => {
    const share = maxValue > minValue ? ((value ?? minValue) - minValue) / (maxValue - minValue) : 0.5
    const size = Math.round((18 + 28 * Math.sqrt(share)) * (isSmall ? 0.5 : 1))
    return { at: toScreen(outline.place(coord)), size }
  }
  const bubbles = points.map(measure)
  const toBubble = (point: GeoPoint) => {
    const { at, size: symbolSize } = measure(point)
    const figure = formatInsightNumber(point.value, valueFormat, { compactAxis: true })
    const fontSize = symbolSize >= 34 ? 11 : symbolSize >= 24 ? 10 : 9
    const width = figure.length * fontSize * DIGIT_WIDTH_EM
    const fits = width < symbolSize - 3
    const position: 'left' | 'right' = point.coord.lon > NEAR_EASTERN_EDGE ? 'left' : 'right'
    const middle = at[0] + ((symbolSize + width) / 2 + BESIDE_BUBBLE) * (position === 'left' ? -1 : 1)
    /** The figure would pass for that of another bubble. */
    const liesOn = ({ at: [x, y], size }: (typeof bubbles)[number]) =>
      Math.abs(x - middle) < (size + width) / 2 && Math.abs(y - at[1]) < (size + fontSize) / 2
    return {
      value: outline.place(point.coord),
      symbolSize,
      label: {
        formatter: fits || !bubbles.some(liesOn) ? figure : '',
        fontSize,
        ...(!fits && { ...beside, position }),
      },
    }
  }
  return seriesByGroup(points, { name: valueLabel, color: look.bubbleColor }, drawing, (members, color) => ({
    data: members.map(toBubble),
    itemStyle: { color: colorWithAlpha(color, BUBBLE_ALPHA), opacity: 1, borderColor, borderWidth: 1.75 },
    label: {
      ...figureOn(color),
      // Covers the edge of an overlapping bubble, which would run through the digits.
      textBorderColor: mixColors(borderColor, color, BUBBLE_ALPHA),
      textBorderWidth: 3,
      show: look.showBubbleLabels,
      minMargin: isSmall ? 16 : 6,
    },
    labelLayout: { hideOverlap: true },
    emphasis: { scale: 1.18, itemStyle: { borderWidth: 2.5 } },
  }))
}

const clusterSeries = (
  clusters: Cluster[],
  name: string,
  { geoData, look }: MapDrawing,
): ScatterSeriesOption => ({
  ...ON_MAP,
  id: `${name} ${CLUSTERS_ID}`,
  name: `${name} Clusters`,
  data: clusters.map(({ position, pointCount, pointCountAbbreviated }) => ({
    value: position,
    name: pointCountAbbreviated,
    symbolSize: sizeOfCluster(pointCount),
  })),
  itemStyle: {
    color: look.clusterColor,
    opacity: 1,
    borderColor: look.theme.workspaceBg,
    borderWidth: 2.5,
    shadowBlur: 10,
    shadowColor: colorWithAlpha(look.clusterColor, 0.35),
  },
  label: { ...figureOn(look.clusterColor), show: true, fontSize: 11, formatter: '{b}' },
  labelLayout: { hideOverlap: true },
  emphasis: { scale: 1.2 },
  tooltip: tooltipOver(clusters, (cluster) => clusterTooltip(cluster, geoData)),
})

/** One set of points: as the cluster engine has grouped them, or else one by one. */
export const pinSeries = (
  points: GeoPoint[],
  clustered: Pins | undefined,
  { name, z }: { name: string; z: number },
  drawing: MapDrawing,
): ScatterSeriesOption[] => {
  if (points.length === 0) return []
  const { look, outline } = drawing
  const singles = clustered?.singles ?? points.slice(0, MAX_PINS)
  const series = seriesByGroup(singles, { name, color: look.pinColor }, drawing, (members, color) => ({
    data: members.map(({ coord }) => outline.place(coord)),
    symbolSize: clustered ? PIN_SIZE : 10,
    itemStyle: {
      color,
      opacity: 1,
      borderColor: look.theme.workspaceBg,
      borderWidth: clustered ? 2 : 1.5,
      shadowBlur: clustered ? 6 : 0,
      shadowColor: colorWithAlpha(color, 0.35),
    },
    emphasis: { scale: 1.2 },
  }))
  if (clustered) series.push(clusterSeries(clustered.clusters, name, drawing))
  return series.map((one) => ({ ...one, z }))
}
