export type VisualType = InsightVisualType | 'dashboard'

/** What a single insight or a dashboard's tile can be: dashboards never nest. */
export type InsightVisualType =
  ChartVisualType | MapVisualType | 'kpi' | 'pivot_grid' | 'decomp' | 'calendar' | 'scorecard'

export type ChartVisualType =
  'bar' | 'horizontal_bar' | 'stacked_bar' | 'line' | 'area' | 'pie' | 'donut' | 'scatter'

export type MapVisualType = 'geo_points' | 'geo_region'
