/*
 * Builds the chart option for bars, lines and areas over categories. `planCartesian` settles
 * direction, stacking, format and scale once, and the axes, grid, zoom, tooltip and series all
 * read that plan, so they can't disagree. What remains here is mostly layout: how much room
 * labels, legend and zoom need at each edge. For horizontal bars the value axis and the category
 * axes swap places at the very end.
 */
import type { GridComponentOption } from 'echarts/components'
import { resolveChartPalette } from '@/frontend/insights/charts/colors/resolveChartColors'
import { baseTooltipStyle } from '@/frontend/insights/charts/option/baseTooltipStyle'
import {
  buildAnimationOptionFields,
  type ChartAnimationConfig,
} from '@/frontend/insights/charts/option/buildAnimationOptionFields'
import type { ChartOption } from '@/frontend/insights/charts/option/chartOption'
import type { ChartSetting } from '@/frontend/insights/charts/option/chartSetting'
import { HIDDEN_LEGEND, legendAbove } from '@/frontend/insights/charts/option/legend'
import { numberAxis } from '@/frontend/insights/charts/option/numberAxis'
import { colorWithAlpha } from '@/frontend/insights/charts/theme/colorWithAlpha'
import type { ChartDataResult } from '@/shared/insights/engine/chart/chartData'
import { formatInsightNumber } from '@/shared/insights/numbers/formatInsightNumber'
import { measureExtent } from '@/shared/insights/numbers/numberScale'
import type { VisualType } from '@/shared/insights/visualType'
import { buildZoom, ZOOM_ROOM } from './buildZoom'
import { type CartesianPlan, planCartesian } from './cartesianPlan'
import { buildCartesianSeries, labelWriter } from './cartesianSeries'
import { cartesianTooltip } from './cartesianTooltip'
import { buildCategoryAxes, hasLeaningLabels, MANY_CATEGORIES } from './categoryAxis'

/**
 * A step of zero turns staggering off, so a line is drawn as a whole. Bars follow each other by 24
 * ms up to the usual cap of 240, which the bar at index 10 reaches.
 */
const animationDefaults = ({ isLineLike }: CartesianPlan, { enabled }: ChartAnimationConfig) => ({
  durationMs: isLineLike ? 680 : enabled ? 600 : 320,
  staggerStepMs: isLineLike ? 0 : 24,
})

/** In pixels, of the labels behind horizontal bars: a digit, and the part that lies in the chart's margin. */
const DIGIT = 6
const IN_MARGIN = 15
const LEAST_LABEL_ROOM = 28

/** The labels of the longest bar and of losses, which start at zero, may stand behind the end of the axis. */
const measureLabelRoom = (plan: CartesianPlan): number => {
  // The largest value is taken over all series, because they share one axis. Other positive bars
  // end before it and leave their labels room inside the chart.
  const { series } = plan.data
  const { max } = measureExtent(series.flatMap(({ values }) => values))
  // Labels that need no room count as length 0, and so do missing values.
  const lengths = series.flatMap((one) => {
    const write = labelWriter(plan, one, false)
    return one.values.map((value, dataIndex) =>
      value !== null && (value < 0 || value === max) ? write({ dataIndex }).length : 0,
    )
  })
  // The longest label decides: nine characters need 9 × 6 - 15 = 39 pixels, while seven would need
  // 27 and get the least room, 28.
  return lengths.reduce((room, length) => Math.max(room, length * DIGIT - IN_MARGIN), LEAST_LABEL_ROOM)
}

/** Category labels lie in the chart's margin. The chart shrinks only where they need more room. */
const buildGrid = (plan: CartesianPlan, hasLegend: boolean): GridComponentOption => {
  const { data, isHorizontal, isLineLike, isStacked, showLabels } = plan
  // The same condition adds the zoom in `buildCartesianOption`. The two must agree, or the slider
  // would lie over the chart or leave a gap.
  const isZoomed = data.categories.length > MANY_CATEGORIES
  const top = hasLegend ? 42 : 20
  // Used for horizontal bars only, whose zoom and value labels are both at the right edge. With
  // labels of nine characters and no zoom, `right` becomes 24 + 39 = 63.
  const besideLevelBars = (isZoomed ? ZOOM_ROOM : 0) + (showLabels && !isStacked ? measureLabelRoom(plan) : 0)
  // A line ends at the middle of its last label, half of which sticks out.
  const right = isHorizontal ? 24 + besideLevelBars : isLineLike ? 30 : 24
  // The limits up to which axis labels may reach. They move with the margins, so that labels stay
  // clear of the legend and the zoom.
  const bounds = {
    top: top - 12,
    right: right - 16,
    bottom: isZoomed && !isHorizontal ? ZOOM_ROOM : 4,
    left: 16,
  }
  // Only upright charts have category labels at the bottom. The zoom is tested first because its
  // 54 pixels also exceed the 52 for leaning labels.
  const bottom = isHorizontal ? 32 : isZoomed ? 54 : hasLeaningLabels(plan) ? 52 : 32
  return { top, right, bottom, left: 16, outerBounds: bounds, outerBoundsContain: 'axisLabel' }
}

/** Bars, lines and areas over categories. */
export const buildCartesianOption = (
  visualType: VisualType,
  data: ChartDataResult,
  setting: ChartSetting,
): ChartOption => {
  // Returns before the plan is made, so the helpers can count on at least one category and one
  // series.
  if (data.categories.length === 0 || data.series.length === 0) return {}
  const { encoding, theme, showLegend, animationConfig } = setting
  const plan = planCartesian(visualType, data, setting)
  const { isHorizontal, isLineLike, isPercent, format, scale } = plan
  const hasLegend = showLegend && data.series.length > 1
  const categoryAxes = buildCategoryAxes(plan)
  // Shares are written as whole percents on an axis that ends at exactly 100. Otherwise ECharts
  // chooses the end.
  const valueAxis = {
    ...numberAxis(theme, (value) =>
      isPercent ? `${Math.round(value)}%` : formatInsightNumber(value, format, { compactAxis: true, scale }),
    ),
    axisLine: { show: false },
    max: isPercent ? 100 : undefined,
  }
  return {
    ...buildAnimationOptionFields(animationConfig, animationDefaults(plan, animationConfig)),
    color: resolveChartPalette(theme, encoding.colorConfig),
    tooltip: {
      ...baseTooltipStyle(theme),
      trigger: 'axis',
      axisPointer: isLineLike
        ? { type: 'line', lineStyle: { color: theme.borderHairline, type: 'dashed' } }
        : { type: 'shadow', shadowStyle: { color: colorWithAlpha(theme.primaryAccent, 0.06) } },
      formatter: cartesianTooltip(plan),
    },
    legend: hasLegend ? legendAbove(theme) : HIDDEN_LEGEND,
    grid: buildGrid(plan, hasLegend),
    ...(data.categories.length > MANY_CATEGORIES && { dataZoom: buildZoom(plan, categoryAxes.length) }),
    xAxis: isHorizontal ? valueAxis : categoryAxes,
    yAxis: isHorizontal ? categoryAxes : valueAxis,
    series: buildCartesianSeries(plan),
  }
}
