import type { ChartDataResult } from '@/shared/insights/engine/chart/chartData'
import type { ScatterDataResult } from '@/shared/insights/engine/chart/scatterData'
import type { InsightEncoding } from '@/shared/insights/insightEncoding'
import type { VisualType } from '@/shared/insights/visualType'
import type { ChartAnimationConfig } from './option/buildAnimationOptionFields'
import { buildPieOrDonutOption } from './option/buildPieOrDonutOption'
import { buildScatterOption } from './option/buildScatterOption'
import { buildCartesianOption } from './option/cartesian/buildCartesianOption'
import type { ChartOption } from './option/chartOption'
import type { ChartSetting } from './option/chartSetting'
import { describeChart } from './option/describeChart'
import type { ChartTheme } from './theme/chartTheme'

export interface ChartInput {
  visualType: VisualType
  encoding: InsightEncoding
  /** For every kind but scatter. */
  chartData?: ChartDataResult
  scatterData?: ScatterDataResult
  theme: ChartTheme
  animationConfig?: ChartAnimationConfig
  /** Something behind the chart is meant to be seen. */
  transparentBackground?: boolean
}

const buildOption = ({
  visualType,
  encoding,
  chartData,
  scatterData,
  theme,
  animationConfig = {},
}: ChartInput) => {
  const { showLegend = true, showDataLabels: showLabels = false } = encoding
  const setting: ChartSetting = { encoding, theme, showLegend, showLabels, animationConfig }
  switch (visualType) {
    case 'scatter':
      return buildScatterOption(scatterData, setting)
    case 'pie':
    case 'donut':
      return buildPieOrDonutOption(visualType, chartData, setting)
    default:
      return buildCartesianOption(visualType, chartData, setting)
  }
}

/** Data, shelves and colours as one description of a chart, which `ChartCanvas` draws. */
export const buildChartOption = (input: ChartInput): ChartOption => {
  const option = buildOption(input)
  if (Object.keys(option).length === 0) return option
  const description = describeChart(input.visualType, input.chartData, input.scatterData)
  return {
    ...option,
    aria: { enabled: true, label: { description } },
    ...(input.transparentBackground && { backgroundColor: 'transparent' }),
  }
}
