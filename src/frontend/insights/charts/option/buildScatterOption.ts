/*
 * Builds the chart option for a scatter or bubble chart. `measureScatter` first fixes one format
 * and scale for each of the three numbers, across all series, and the axes, labels and tooltip
 * then write through them. `markerSize` turns the third number into pixels, both for the markers
 * and for the room that labels need above the highest one. Each series becomes one ECharts series
 * whose data are triples of x, y and size.
 */
import {
  resolveChartPalette,
  resolveItemColor,
  resolvePrimaryColor,
} from '@/frontend/insights/charts/colors/resolveChartColors'
import { colorWithAlpha } from '@/frontend/insights/charts/theme/colorWithAlpha'
import type { ScatterDataResult, ScatterPoint } from '@/shared/insights/engine/chart/scatterData'
import { formatInsightNumber } from '@/shared/insights/numbers/formatInsightNumber'
import { fitNumberScale, measureRange } from '@/shared/insights/numbers/numberScale'
import { baseTooltipStyle } from './baseTooltipStyle'
import { buildAnimationOptionFields } from './buildAnimationOptionFields'
import type { ChartOption } from './chartOption'
import type { ChartSetting } from './chartSetting'
import { FONT_FAMILY, MONO_FAMILY } from './fontFamilies'
import { HIDDEN_LEGEND, legendAbove } from './legend'
import { numberAxis } from './numberAxis'
import { scatterTooltip } from './scatterTooltip'

/**
 * The points of all series are measured together, because they share the axes.
 */
const fitScale = ({ series }: ScatterDataResult, read: (point: ScatterPoint) => number, name?: string) =>
  fitNumberScale(measureRange(series.flatMap(({ points }) => points.map(read))), name)

/** How the three numbers of a point are written. */
export const measureScatter = (data: ScatterDataResult, { x, y: [y], size }: ChartSetting['encoding']) => ({
  x: { format: x?.format, scale: fitScale(data, (point) => point.x, x?.field) },
  y: { format: y?.format, scale: fitScale(data, (point) => point.y, y?.field) },
  size: {
    format: size?.format,
    scale: fitNumberScale({ min: data.minSize ?? 0, max: data.maxSize ?? 0 }, size?.field),
  },
})

/** By area, so that a value four times as large has a marker twice as wide. */
export const markerSize = ({ sizeLabel, minSize = 0, maxSize }: ScatterDataResult, size: number): number => {
  // Without a size field, or with a largest size of zero, all markers are 10 pixels wide.
  if (!sizeLabel || !maxSize) return 10
  const span = maxSize - minSize
  // The root applies to what is added to the least width of 8. For sizes from 0 to 100, a 25 adds
  // 28 × 0.5 = 14 and gives 22, and a 100 gives 36. A size below the least is held at 8, since the
  // root of a negative number would be NaN. If all sizes are equal there is nothing to compare,
  // and each marker gets 14.
  return span <= 0 ? 14 : Math.round(8 + 28 * Math.sqrt(Math.max(0, (size - minSize) / span)))
}

/** A point for each row, by two numbers and perhaps a third for its size. */
export const buildScatterOption = (
  data: ScatterDataResult,
  { encoding, theme, showLegend, showLabels, animationConfig }: ChartSetting,
): ChartOption => {
  if (data.series.length === 0) return {}
  const { colorConfig } = encoding
  const isMultiSeries = data.series.length > 1
  // A single series needs no legend.
  const hasLegend = showLegend && isMultiSeries
  const { x, y, size } = measureScatter(data, encoding)
  // Axes and point labels ask for the compact form, the tooltip for the full one.
  const write = (value: number | undefined, { format, scale }: typeof x, compactAxis = false) =>
    formatInsightNumber(value, format, { compactAxis, scale })
  // A bubble may stand at the very top, with its label above it.
  const largest = Math.max(10, markerSize(data, data.maxSize ?? 0))
  // Half of the largest marker lies above its point. The grid's usual top margin covers 5 pixels
  // of that: a marker of 36 needs 18 - 5 = 13 more, one of 10 needs none.
  const labelRoom = showLabels ? Math.max(0, largest / 2 - 5) : 0
  const nameTextStyle = { color: theme.textMuted, fontSize: 11, fontFamily: FONT_FAMILY }

  // The delay grows by 14 ms a point and stops at 260, so from index 19 on (19 × 14 = 266) the
  // points appear together. Above 1200 points ECharts skips the animation.
  return {
    ...buildAnimationOptionFields(animationConfig, {
      durationMs: animationConfig.enabled ? 540 : 280,
      staggerStepMs: 14,
      staggerCapMs: 260,
      threshold: 1200,
    }),
    color: resolveChartPalette(theme, colorConfig),
    tooltip: {
      ...baseTooltipStyle(theme),
      trigger: 'item',
      formatter: scatterTooltip(
        data,
        {
          x: (value) => write(value, x),
          y: (value) => write(value, y),
          size: (value) => write(value, size),
        },
        theme.primaryAccent,
      ),
    },
    legend: hasLegend ? legendAbove(theme) : HIDDEN_LEGEND,
    grid: {
      // The name of the upright axis has a line of its own.
      top: (hasLegend ? 58 : 30) + labelRoom,
      right: 28,
      bottom: 42,
      left: 20,
      outerBounds: { top: 8, right: 8, bottom: 4, left: 20 },
      outerBoundsContain: 'axisLabel',
    },
    xAxis: {
      ...numberAxis(theme, (value) => write(value, x, true)),
      scale: true,
      name: data.xLabel,
      nameLocation: 'middle',
      nameGap: 26,
      nameTextStyle,
      axisLine: { lineStyle: { color: theme.borderHairline } },
    },
    yAxis: {
      ...numberAxis(theme, (value) => write(value, y, true)),
      scale: true,
      name: data.yLabel,
      nameGap: 12,
      nameTextStyle: { ...nameTextStyle, align: 'left' },
      axisLine: { show: false },
    },
    series: data.series.map(({ name, points }, index) => {
      // With a colour field the series is named after one of its values, so even a lone series
      // takes the colour of its label, pinned or by place. Only a chart without such a field uses
      // the primary colour.
      const color =
        isMultiSeries || encoding.color
          ? resolveItemColor(name, index, theme, colorConfig)
          : resolvePrimaryColor(theme, colorConfig)
      // ECharts matches series by id when an option is updated, here by their position.
      return {
        id: String(index),
        name,
        type: 'scatter',
        // Reads the third entry of the data triple. A point without a size arrives as 1, which for
        // sizes from 10 to 50 lies below the least and gives the smallest marker, 8.
        symbolSize: ([, , size = 1]: number[]) => markerSize(data, size),
        itemStyle: { color: colorWithAlpha(color, 0.78), borderColor: color, borderWidth: 1.25 },
        emphasis: { scale: 1.25, itemStyle: { borderColor: theme.workspaceBg, borderWidth: 2 } },
        label: {
          show: showLabels,
          position: 'top',
          color: theme.textMuted,
          fontSize: 10,
          fontFamily: MONO_FAMILY,
          // The index counts within this series, so it must be read from its own `points`.
          formatter: ({ dataIndex }) => write(points[dataIndex]?.y, y, true),
        },
        labelLayout: { hideOverlap: true },
        // A point without a size is drawn as if it were 1.
        data: points.map((point) => [point.x, point.y, point.size ?? 1]),
      }
    }),
  }
}
