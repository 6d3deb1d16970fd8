/*
 * Turns an insight record and its rows into a chart option in two memoized steps, first the
 * content from the data, then the option from content, encoding and theme. A theme change
 * therefore repeats only the second step.
 */
import { useMemo } from 'react'
import { buildChartOption } from '@/frontend/insights/charts/buildChartOption'
import { buildChartContent } from '@/frontend/insights/charts/chartContent'
import type { ChartOption } from '@/frontend/insights/charts/option/chartOption'
import { useChartTheme } from '@/frontend/insights/charts/theme/useChartTheme'
import type { InsightRecord } from '@/shared/insights/insightRecord'
import type { InsightDataset } from '@/shared/insights/source/insightDataset'

interface DrawnChart {
  option: ChartOption
  /** Absent where each row is a mark. */
  groupCount: number | undefined
}

/** Null: the shelves give nothing to draw. */
export const useDrawnChart = (
  { visualType, encoding, filters }: InsightRecord,
  { rows }: InsightDataset,
): DrawnChart | null => {
  const theme = useChartTheme()
  const content = useMemo(
    () => buildChartContent(visualType, rows, encoding, filters),
    [visualType, rows, encoding, filters],
  )
  // Runs even when the content turns out empty, since a hook can't sit behind the null returns
  // below.
  const option = useMemo(() => buildChartOption({ ...content, encoding, theme }), [content, encoding, theme])
  // Scatter content has points instead of categories, so it is tested by pointCount.
  if (content.visualType === 'scatter') {
    return content.scatterData.pointCount > 0 ? { option, groupCount: undefined } : null
  }
  const { length: groupCount } = content.chartData.categories
  return groupCount > 0 ? { option, groupCount } : null
}
