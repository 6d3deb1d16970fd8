import type { RowValues } from '@/shared/data/cellValue'
import { buildChartData } from '@/shared/insights/engine/chart/buildChartData'
import { buildScatterData } from '@/shared/insights/engine/chart/buildScatterData'
import type { ChartDataResult } from '@/shared/insights/engine/chart/chartData'
import type { ScatterDataResult } from '@/shared/insights/engine/chart/scatterData'
import type { InsightEncoding } from '@/shared/insights/insightEncoding'
import type { InsightFilter } from '@/shared/insights/insightFilter'
import { type ChartVisualType, isChartVisual, type VisualType } from '@/shared/insights/visualType'

/** The kind of a chart, and the rows as this kind draws them. */
export type ChartContent =
  | { visualType: 'scatter'; scatterData: ScatterDataResult }
  | { visualType: Exclude<ChartVisualType, 'scatter'>; chartData: ChartDataResult }

/** Exports also call this for visuals that aren't charts: their rows add up like those of bars. */
export const buildChartContent = (
  wanted: VisualType,
  rows: RowValues[],
  encoding: InsightEncoding,
  filters: InsightFilter[] = [],
): ChartContent => {
  const visualType = isChartVisual(wanted) ? wanted : 'bar'
  return visualType === 'scatter'
    ? { visualType, scatterData: buildScatterData(rows, encoding, filters) }
    : { visualType, chartData: buildChartData(rows, encoding, filters, visualType) }
}
