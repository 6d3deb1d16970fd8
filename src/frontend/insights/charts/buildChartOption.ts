/*
 * Turns chart content and its encoding into the option that the chart library draws. Colours are
 * settled first, because the builders read them from the encoding; then the builder for the visual
 * type makes the option, and a description for screen readers is added on top.
 */
import type { InsightEncoding } from '@/shared/insights/insightEncoding'
import { type ChartContent, listColorNames } from './chartContent'
import { keepColors } from './colors/resolveChartColors'
import type { ChartAnimationConfig } from './option/buildAnimationOptionFields'
import { buildPieOrDonutOption } from './option/buildPieOrDonutOption'
import { buildScatterOption } from './option/buildScatterOption'
import { buildCartesianOption } from './option/cartesian/buildCartesianOption'
import type { ChartOption } from './option/chartOption'
import type { ChartSetting } from './option/chartSetting'
import { describeChart } from './option/describeChart'
import type { ChartTheme } from './theme/chartTheme'

type ChartInput = ChartContent & {
  encoding: InsightEncoding
  theme: ChartTheme
  animationConfig?: ChartAnimationConfig
  /** The chart stands on a picture, which has to show through. */
  transparentBackground?: boolean
}

const buildOption = (content: ChartContent, setting: ChartSetting): ChartOption => {
  // There is no default on purpose of the types: a visual type added to `ChartContent` without a
  // case leaves a path that returns nothing, which the strict type check reports.
  switch (content.visualType) {
    case 'scatter':
      return buildScatterOption(content.scatterData, setting)
    case 'pie':
    case 'donut':
      return buildPieOrDonutOption(content.visualType, content.chartData, setting)
    case 'bar':
    case 'horizontal_bar':
    case 'stacked_bar':
    case 'line':
    case 'area':
      return buildCartesianOption(content.visualType, content.chartData, setting)
  }
}

export const colorChart = (content: ChartContent, encoding: InsightEncoding, theme: ChartTheme) => {
  const colorNames = listColorNames(content, encoding)
  // The names before filtering are passed along so that a colour can stay with its name. If a
  // filter leaves only West, it needn't take over the colour that East had.
  const allNames = content.unfiltered && listColorNames(content.unfiltered, encoding)
  return { colorNames, colorConfig: keepColors(colorNames, allNames, theme, encoding.colorConfig) }
}

/** Data, shelves and colours as one description of a chart, which `ChartCanvas` draws. */
export const buildChartOption = (input: ChartInput): ChartOption => {
  const { theme, animationConfig = {}, transparentBackground } = input
  const { colorConfig } = colorChart(input, input.encoding, theme)
  // A copy, so the caller's encoding keeps its own colour settings.
  const encoding = { ...input.encoding, colorConfig }
  const { showLegend = true, showDataLabels: showLabels = false } = encoding
  const option = buildOption(input, { encoding, theme, showLegend, showLabels, animationConfig })
  // An empty option is returned as it is. With the description added it would no longer be
  // recognizable as empty.
  if (Object.keys(option).length === 0) return option
  return {
    ...option,
    aria: { enabled: true, label: { description: describeChart(input) } },
    ...(transparentBackground && { backgroundColor: 'transparent' }),
  }
}
