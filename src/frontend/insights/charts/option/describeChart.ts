/*
 * Puts a chart into words, from its data and not from the drawn option. One function sums up the
 * whole chart by kind, measures and range, and the other reads out a single category.
 */
import type { ChartContent } from '@/frontend/insights/charts/chartContent'
import type { ChartDataResult } from '@/shared/insights/engine/chart/chartData'
import { formatInsightNumber } from '@/shared/insights/numbers/formatInsightNumber'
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
export const describeChart = (content: ChartContent): string => {
  if (content.visualType === 'scatter') {
    const { xLabel, yLabel } = content.scatterData
    return `Scatter chart of ${yLabel} against ${xLabel}`
  }
  const { categories, series } = content.chartData
  const kind = `${KINDS[content.visualType] ?? 'Column chart'} of ${series.map(({ name }) => name).join(', ')}`
  // A range needs two ends: a single category is just named, and without categories nothing
  // follows the colon.
  return categories.length > 1
    ? `${kind}: ${categories.length} categories, ${categories[0]} to ${categories.at(-1)}`
    : `${kind}: ${categories[0] ?? ''}`
}

/** A category with its values: "Tea: Sales 1,200, Cost 500". */
export const describeCategory = ({ categories, series }: ChartDataResult, category: string): string => {
  const index = categories.indexOf(category)
  // Where a series keeps raw values beside its shares, the amounts are read out. If a category
  // occurs twice, the first one counts.
  const values = series.map(
    ({ name, values, rawValues = values, format }) =>
      `${name} ${formatInsightNumber(rawValues[index], format)}`,
  )
  return `${category}: ${values.join(', ')}`
}
