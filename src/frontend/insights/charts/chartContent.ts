import type { RowValues } from '@/shared/data/cellValue'
import { buildChartData } from '@/shared/insights/engine/chart/buildChartData'
import { buildScatterData } from '@/shared/insights/engine/chart/buildScatterData'
import type { ChartDataResult } from '@/shared/insights/engine/chart/chartData'
import type { ScatterDataResult } from '@/shared/insights/engine/chart/scatterData'
import type { InsightEncoding } from '@/shared/insights/insightEncoding'
import type { InsightFilter } from '@/shared/insights/insightFilter'
import {
  type ChartVisualType,
  isChartVisual,
  isPieOrDonut,
  type VisualType,
} from '@/shared/insights/visualType'

/** The kind of a chart, and the rows as this kind draws them. */
export type ChartContent = (
  | { visualType: 'scatter'; scatterData: ScatterDataResult }
  | { visualType: Exclude<ChartVisualType, 'scatter'>; chartData: ChartDataResult }
) & {
  /** The same without its filters; absent if it has none. */
  unfiltered?: ChartContent
}

/** What is coloured one by one: categories, slices or series. */
export const listColorNames = (
  content: ChartContent,
  { color, colorConfig }: Pick<InsightEncoding, 'color' | 'colorConfig'>,
): string[] => {
  if (content.visualType === 'scatter') return content.scatterData.series.map(({ name }) => name)
  const { categories, series } = content.chartData
  if (isPieOrDonut(content.visualType))
    return categories.filter((_, index) => (series[0]?.values[index] ?? 0) > 0)
  const isByCategory = colorConfig?.colorByCategory && !color && series.length === 1
  return isByCategory ? categories : series.map(({ name }) => name)
}

/** Exports also call this for visuals that aren't charts: their rows add up like those of bars. */
export const buildChartContent = (
  wanted: VisualType,
  rows: RowValues[],
  encoding: InsightEncoding,
  filters: InsightFilter[] = [],
): ChartContent => {
  const visualType = isChartVisual(wanted) ? wanted : 'bar'
  const unfiltered = filters.length > 0 ? buildChartContent(wanted, rows, encoding) : undefined
  return visualType === 'scatter'
    ? { visualType, scatterData: buildScatterData(rows, encoding, filters), unfiltered }
    : { visualType, chartData: buildChartData(rows, encoding, filters, visualType), unfiltered }
}
