export type VisualType = InsightVisualType | 'dashboard'

/** What a single insight or a dashboard's tile can be: dashboards never nest. */
export type InsightVisualType =
  ChartVisualType | MapVisualType | 'kpi' | 'pivot_grid' | 'decomp' | 'calendar' | 'scorecard'

const CHART_VISUAL_TYPES = [
  'bar',
  'horizontal_bar',
  'stacked_bar',
  'line',
  'area',
  'pie',
  'donut',
  'scatter',
] as const

export type ChartVisualType = (typeof CHART_VISUAL_TYPES)[number]

export const isChartVisual = (visualType: string): visualType is ChartVisualType =>
  CHART_VISUAL_TYPES.some((type) => type === visualType)

export type MapVisualType = 'geo_points' | 'geo_region'

/** One measure shared out among slices. */
export const isPieOrDonut = (visualType: string | undefined): visualType is 'pie' | 'donut' =>
  visualType === 'pie' || visualType === 'donut'
