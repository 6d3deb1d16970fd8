import type { HeatmapSeriesOption, MapSeriesOption, ScatterSeriesOption } from 'echarts/charts'
import type {
  GeoComponentOption,
  LegendComponentOption,
  TooltipComponentOption,
  VisualMapComponentOption,
} from 'echarts/components'
import type { ComposeOption } from 'echarts/core'
import { mixColors } from '@/frontend/insights/charts/colors/mixColors'
import { baseTooltipStyle } from '@/frontend/insights/charts/option/baseTooltipStyle'
import {
  buildAnimationOptionFields,
  type ChartAnimationConfig,
} from '@/frontend/insights/charts/option/buildAnimationOptionFields'
import { FONT_FAMILY, MONO_FAMILY } from '@/frontend/insights/charts/option/fontFamilies'
import { baseLegend, HIDDEN_LEGEND } from '@/frontend/insights/charts/option/legend'
import { tooltipHeader } from '@/frontend/insights/charts/option/tooltipMarkup'
import { type ChartTheme, isDarkTheme } from '@/frontend/insights/charts/theme/chartTheme'
import { colorWithAlpha } from '@/frontend/insights/charts/theme/colorWithAlpha'
import type { MapLook } from '@/frontend/insights/visuals/map/mapLook'
import { hotspotTooltip, regionTooltip } from '@/frontend/insights/visuals/map/mapTooltips'
import { formatCountOf } from '@/shared/counts'
import { nameInLegend } from '@/shared/insights/engine/chart/nameInLegend'
import { aggregateHeatmapCells } from '@/shared/insights/engine/geo/aggregateHeatmapCells'
import type { GeoRegion } from '@/shared/insights/engine/geo/geoData'
import type { MapScope, OutlineName } from '@/shared/insights/mapConfig'
import { formatInsightNumber } from '@/shared/insights/numbers/formatInsightNumber'
import { boxAround, isInside, measureMainland } from '@/shared/insights/outlines/outline'
import { WORLD_PROJECTION } from '@/shared/insights/outlines/worldOutline'
import type { Pins } from './clusters'
import { bubbleSeries, type MapDrawing, ON_MAP, pinSeries, tooltipOver } from './markSeries'
import { isContinent, MAX_ZOOM, MIN_ZOOM, type OutlineView } from './outlineView'

type ColorBar = Exclude<VisualMapComponentOption, { type?: 'piecewise' }>

type MapSeries = MapSeriesOption | HeatmapSeriesOption | ScatterSeriesOption

type MapOption = ComposeOption<
  MapSeries | GeoComponentOption | ColorBar | LegendComponentOption | TooltipComponentOption
>

interface MapInput extends MapDrawing {
  clusteredPoints?: Pins
  clusteredOverlayPoints?: Pins
  /** A new id moves the map to this view. With the same id it stays where the user has moved it. */
  view: OutlineView & { id: number }
  animationConfig: ChartAnimationConfig
}

/** The marks that are coloured by value, and the bar that explains the colours. */
interface ScaledLayer {
  series: MapSeries[]
  scale: ColorBar
}

/** With more marks, finding the one under the pointer takes too long. */
const MAX_HOTSPOTS = 2000

const seaColor = (theme: ChartTheme) =>
  mixColors(theme.workspaceBg, theme.outerShell, isDarkTheme(theme) ? 0.35 : 0.52)

const colorBar = (theme: ChartTheme, stops: string[], fontFamily: string): ColorBar => ({
  // The background can't have round corners. In the sea's colour it shows only over land.
  backgroundColor: colorWithAlpha(seaColor(theme), 0.9),
  type: 'continuous',
  seriesIndex: 0,
  orient: 'horizontal',
  left: 8,
  bottom: 11,
  padding: [5, 8],
  itemWidth: 11,
  itemHeight: 118,
  hoverLink: false,
  inRange: { color: stops },
  textStyle: { color: theme.textPrimary, fontSize: 11, fontWeight: 600, fontFamily },
})

/** Leaves out regions without a shape, and those whose name belongs to a shape elsewhere. */
const findDrawnRegions = ({ geoData, outline }: MapDrawing): Map<string, GeoRegion> => {
  const shapes = new Map(outline.shapes.map((shape) => [shape.properties.name, shape]))
  const drawn = geoData.regions.filter(({ canonicalName, coord }) => {
    const shape = shapes.get(canonicalName)
    return shape && isInside(outline.place(coord), boxAround(shape.geometry.coordinates.flat(2)))
  })
  return new Map(drawn.map((region) => [region.canonicalName, region]))
}

const choropleth = (drawing: MapDrawing, drawn: Map<string, GeoRegion>): ScaledLayer => {
  const { geoData, look, outline, isSmall } = drawing
  const { regions, minValue: min, maxValue, valueLabel, valueFormat } = geoData
  const max = maxValue > min ? maxValue : min + 1
  const others = regions.filter((region) => drawn.get(region.canonicalName) !== region)
  return {
    series: [
      {
        type: 'map',
        id: 'regions',
        map: outline.name,
        geoIndex: 0,
        name: valueLabel,
        selectedMode: false,
        data: [...drawn.values()].map(({ canonicalName, value }) => ({
          name: canonicalName,
          value: value ?? Number.NaN,
        })),
        tooltip: { show: true, formatter: ({ name }) => regionTooltip(name, drawn.get(name), geoData) },
      },
      {
        ...ON_MAP,
        id: 'regions without a shape',
        data: others.map(({ coord, value }) => [...outline.place(coord), value ?? Number.NaN]),
        symbolSize: isSmall ? 10 : 14,
        itemStyle: { opacity: 1, borderColor: look.theme.workspaceBg, borderWidth: 1.5 },
        emphasis: { scale: 1.2 },
        tooltip: tooltipOver(others, (region) => regionTooltip(region.displayName, region, geoData)),
      },
    ],
    scale: {
      ...colorBar(look.theme, look.choroplethStops, MONO_FAMILY),
      seriesIndex: [0, 1],
      min,
      max,
      text: [maxValue, min].map((end) => formatInsightNumber(end, valueFormat, { compactAxis: true })),
    },
  }
}

const heatMap = ({ geoData, look, outline }: MapDrawing): ScaledLayer => {
  const { cells, p95Weight } = aggregateHeatmapCells(geoData.points, outline.name)
  const hotspots = cells.toSorted((a, b) => a.weight - b.weight).slice(-MAX_HOTSPOTS)
  return {
    series: [
      {
        type: 'heatmap',
        id: 'heat',
        name: 'Concentration',
        coordinateSystem: 'geo',
        progressive: 0,
        data: cells.map(({ coord, weight }) => [...outline.place(coord), weight]),
        pointSize: Math.max(6, Math.round(look.heatRadius * 0.72)),
        blurSize: look.heatRadius,
        minOpacity: 0.14,
        maxOpacity: 0.92,
      },
      // The library draws heat as one picture without tooltips, so invisible marks have them.
      {
        ...ON_MAP,
        id: 'hotspots',
        data: hotspots.map(({ coord }) => outline.place(coord)),
        symbolSize: look.heatRadius * 1.5,
        itemStyle: { color: 'transparent' },
        emphasis: { disabled: true },
        cursor: 'default',
        animation: false,
        tooltip: tooltipOver(hotspots, (cell) => hotspotTooltip(cell, geoData)),
      },
    ],
    scale: {
      ...colorBar(look.theme, look.heatmapStops, FONT_FAMILY),
      min: 0,
      max: p95Weight,
      text: ['High', 'Low'],
    },
  }
}

/** The outline fills the available room. Heat is cut off at the frame, which so reaches out to sea. */
const FRAMES: Record<OutlineName, GeoComponentOption> = {
  us: {
    boundingCoords: [
      [-147, 55.6],
      [-51, 18.3],
    ],
    left: '-20%',
    // Maine stays clear of the zoom controls.
    right: '-12%',
    top: '-18%',
    bottom: '-13%',
    preserveAspect: true,
  },
  world: {
    boundingCoords: [
      // Further out than the eastern edge: the library measures near the pole, where the world is narrow.
      [-220, 85],
      [200, -70],
    ],
    left: '-4%',
    right: '-4%',
    top: '4%',
    bottom: '0%',
    preserveAspect: true,
  },
}

/** The zoom controls take a greater share of a small map. */
const SMALL_US: GeoComponentOption = { left: '-18%', right: '-4%' }

/** The north-west reaches into the corner where the legend stands. */
const US_BELOW_LEGEND: GeoComponentOption = { top: '-2%', bottom: '-14%' }

/** The zoom of each continent is meant for a world of this size. */
const CONTINENT_FRAME: GeoComponentOption = { layoutCenter: ['50%', '49%'], layoutSize: '126%' }

/** The pixels of one degree at zoom 1 in these frames. */
export const measureDegree = (
  outline: OutlineName,
  scope: MapScope,
  width: number,
  height: number,
): number => {
  if (isContinent(scope)) return Math.min(width, height) / 285
  return outline === 'us' ? Math.min(width / 73, height / 38) : Math.min(width / 345, height / 191)
}

const nameStyle = (theme: ChartTheme) => ({
  fontFamily: FONT_FAMILY,
  textBorderColor: theme.workspaceBg,
  textBorderWidth: 3,
})

/** The outline's own labels would overlap. Those of invisible marks give way to a larger mark's label. */
const regionNames = ({ look: { theme }, outline }: MapDrawing): ScatterSeriesOption => ({
  ...ON_MAP,
  id: 'names',
  z: 1,
  silent: true,
  animation: false,
  data: outline.shapes.map((shape) => {
    const { center, area } = measureMainland(shape)
    return { name: shape.properties.name, value: center, symbolSize: 1 + Math.log1p(area) }
  }),
  itemStyle: { color: 'transparent', opacity: 1 },
  label: {
    ...nameStyle(theme),
    show: true,
    formatter: '{b}',
    // Readable on the darkest fill, too.
    color: theme.textPrimary,
    fontSize: 9,
    minMargin: 3,
  },
  labelLayout: { hideOverlap: true },
})

const geography = (
  { look, outline, isSmall, view }: MapInput,
  drawn: Map<string, GeoRegion>,
  hasLegend: boolean,
): GeoComponentOption => {
  const { theme } = look
  const isDark = isDarkTheme(theme)
  return {
    ...(isContinent(look.scope) ? CONTINENT_FRAME : FRAMES[outline.name]),
    ...(isSmall && outline.name === 'us' && SMALL_US),
    ...(hasLegend && outline.name === 'us' && US_BELOW_LEGEND),
    id: `view ${view.id}`,
    map: outline.name,
    ...(outline.name === 'world' && { projection: WORLD_PROJECTION }),
    // Without region names, a hovered region shows its name on itself, so it needs no tooltip.
    tooltip: { show: look.showRegionLabels, formatter: ({ name }) => tooltipHeader(name) },
    roam: true,
    roamTrigger: 'global',
    zoom: view.zoom,
    center: view.center,
    scaleLimit: { min: MIN_ZOOM, max: MAX_ZOOM },
    itemStyle: {
      areaColor: isDark
        ? mixColors(theme.workspaceSubtle, theme.borderHairline, 0.22)
        : mixColors(theme.workspaceBg, theme.workspaceSubtle, 0.35),
      borderColor: mixColors(theme.borderHairline, theme.textMuted, isDark ? 0.22 : 0.25),
      borderWidth: 0.85,
    },
    // The usual border would vanish between two coloured neighbours.
    regions: Array.from(drawn.keys(), (name) => ({
      name,
      itemStyle: { borderColor: theme.workspaceBg },
    })),
    emphasis: {
      label: {
        ...nameStyle(theme),
        show: !look.showRegionLabels,
        color: theme.textPrimary,
        fontSize: 11,
        fontWeight: 600,
      },
      itemStyle: {
        areaColor: theme.warmAccent,
        borderColor: theme.workspaceBg,
        borderWidth: 1.4,
        shadowBlur: 12,
        shadowColor: colorWithAlpha(theme.warmAccent, 0.35),
      },
    },
  }
}

const legend = ({ theme, groupColors }: MapLook, hasLegend: boolean): LegendComponentOption =>
  hasLegend
    ? {
        ...baseLegend(theme),
        backgroundColor: colorWithAlpha(theme.workspaceBg, 0.94),
        borderColor: theme.borderHairline,
        borderWidth: 1,
        borderRadius: 10,
        id: 'groups',
        ...nameInLegend([...groupColors.keys()]),
        top: 12,
        left: 14,
        // Leaves room for the zoom controls beside the legend.
        width: '78%',
        padding: [6, 10],
        itemGap: 10,
        itemStyle: { borderWidth: 0, shadowBlur: 0 },
        textStyle: { color: theme.textPrimary, fontSize: 11, fontFamily: FONT_FAMILY },
      }
    : HIDDEN_LEGEND

const describeMap = ({ geoData: { points, regions, valueLabel }, outline }: MapDrawing) =>
  `Map of ${outline.name === 'us' ? 'the United States' : 'the world'}: ${valueLabel} in ${formatCountOf(
    points.length,
    regions.length > 0 ? 'region' : 'location',
  )}`

/** The outline with the layers of the map's mode on it, as `ChartCanvas` draws it. */
export const buildGeoMapOption = (input: MapInput): MapOption => {
  const { geoData, look, animationConfig } = input
  const { theme, mode } = look
  const isChoropleth =
    (mode === 'choropleth' || mode === 'choropleth_with_pins') && geoData.regions.length > 0
  const isHeat = mode === 'heatmap' && geoData.points.length > 0
  const drawn = isChoropleth ? findDrawnRegions(input) : new Map<string, GeoRegion>()
  const scaled = isChoropleth ? choropleth(input, drawn) : isHeat ? heatMap(input) : undefined
  const pins = mode === 'points' || mode === 'clusters' ? geoData.points : []
  const marks = [
    ...(mode === 'bubbles' ? bubbleSeries(input) : []),
    ...pinSeries(pins, input.clusteredPoints, { name: 'Locations', z: 2 }, input),
    ...pinSeries(geoData.overlayPoints, input.clusteredOverlayPoints, { name: 'Pin Overlay', z: 3 }, input),
  ]
  const hasLegend = look.showLegend && marks.length > 0 && look.groupColors.size > 0
  return {
    ...buildAnimationOptionFields(animationConfig, {
      durationMs: isChoropleth ? 560 : 600,
      updateDurationMs: 0,
      staggerStepMs: marks.length > 0 ? 8 : 0,
      staggerCapMs: 220,
    }),
    backgroundColor: seaColor(theme),
    aria: { enabled: true, label: { description: describeMap(input) } },
    geo: geography(input, drawn, hasLegend),
    series: [...(scaled?.series ?? []), ...marks, ...(look.showRegionLabels ? [regionNames(input)] : [])],
    visualMap: scaled ? [scaled.scale] : [],
    legend: legend(look, hasLegend),
    tooltip: { ...baseTooltipStyle(theme), trigger: 'item' },
  }
}
