export type VisualType = InsightVisualType | 'dashboard'

/** What a single insight or a dashboard tile can be: dashboards never nest. */
export type InsightVisualType = ChartVisualType | 'kpi' | 'pivot_grid' | MapVisualType | SettingsVisualType

export type ChartVisualType =
  | 'bar'
  | 'horizontal_bar'
  | 'stacked_bar'
  | 'line'
  | 'area'
  | 'pie'
  | 'donut'
  | 'scatter'

export type MapVisualType = 'geo_points' | 'geo_region'

/** Visuals drawn mainly from a settings record of their own. */
type SettingsVisualType = 'decomp' | 'calendar' | 'scorecard'
