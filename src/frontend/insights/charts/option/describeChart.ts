import type { ChartDataResult } from '@/shared/insights/engine/chart/chartData'
import type { ScatterDataResult } from '@/shared/insights/engine/chart/scatterData'
import type { VisualType } from '@/shared/insights/visualType'

const KINDS: Partial<Record<VisualType, string>> = {
  horizontal_bar: 'Bar chart',
  stacked_bar: 'Stacked column chart',
  line: 'Line chart',
  area: 'Area chart',
  pie: 'Pie chart',
  donut: 'Donut chart',
}

/** For whoever can't see the picture: "Line chart of Tea, Coffee: 36 categories, 2023-09 to 2026-08". */
export const describeChart = (
  visualType: VisualType,
  chartData: ChartDataResult | undefined,
  scatterData: ScatterDataResult | undefined,
): string => {
  if (visualType === 'scatter') {
    return scatterData ? `Scatter chart of ${scatterData.yLabel} against ${scatterData.xLabel}` : ''
  }
  const { categories = [], series = [] } = chartData ?? {}
  const kind = `${KINDS[visualType] ?? 'Column chart'} of ${series.map(({ name }) => name).join(', ')}`
  return categories.length > 1
    ? `${kind}: ${categories.length} categories, ${categories[0]} to ${categories.at(-1)}`
    : `${kind}: ${categories[0] ?? ''}`
}
