import { useMemo } from 'react'
import { buildChartOption } from '@/frontend/insights/charts/buildChartOption'
import type { ChartOption } from '@/frontend/insights/charts/option/chartOption'
import { useChartTheme } from '@/frontend/insights/charts/theme/useChartTheme'
import { buildChartData } from '@/shared/insights/engine/chart/buildChartData'
import { buildScatterData } from '@/shared/insights/engine/chart/buildScatterData'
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
  const data = useMemo(() => {
    if (visualType === 'scatter') {
      const scatterData = buildScatterData(rows, encoding, filters)
      return scatterData.pointCount > 0 ? { scatterData } : null
    }
    const chartData = buildChartData(rows, encoding, filters, visualType)
    return chartData.categories.length > 0 ? { chartData } : null
  }, [visualType, encoding, filters, rows])
  return useMemo(
    () =>
      data && {
        option: buildChartOption({ visualType, encoding, theme, ...data }),
        groupCount: data.chartData?.categories.length,
      },
    [visualType, encoding, theme, data],
  )
}
