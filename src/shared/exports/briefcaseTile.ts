import type { ChartVisualType, MapVisualType } from '@/shared/insights/visualType'
import type {
  BriefcaseCalendar,
  BriefcaseDecomp,
  BriefcaseGeoStatic,
  BriefcaseKpi,
  BriefcasePivot,
  BriefcaseScorecard,
} from './briefcaseBlocks'

/** One visual of the report, with its values already computed and formatted. */
export type BriefcaseTile =
  | BriefcaseChartTile
  | (BriefcaseTileFrame & { visualType: 'kpi'; kpi: BriefcaseKpi })
  | (BriefcaseTileFrame & BriefcaseSelection & { visualType: 'pivot_grid'; pivot: BriefcasePivot })
  | (BriefcaseTileFrame & { visualType: 'scorecard'; scorecard: BriefcaseScorecard })
  | (BriefcaseTileFrame & BriefcaseSelection & { visualType: 'decomp'; decomp: BriefcaseDecomp })
  | (BriefcaseTileFrame & { visualType: 'calendar'; calendar: BriefcaseCalendar })
  /** Empty when the map gave no picture. */
  | (BriefcaseTileFrame & { visualType: MapVisualType; geoStatic?: BriefcaseGeoStatic })

export interface BriefcaseTileFrame {
  id: string
  title: string
  subtitle?: string
  /** Of twelve columns. */
  colSpan: number
  rowSpan: 1 | 2
  heightPx?: number
  /** Clicks on it filter the others. On unless false, as the next. */
  crossFilterSource?: boolean
  crossFilterTarget?: boolean
}

/** The field whose values select the tile's marks, and those it shows. */
export interface BriefcaseSelection {
  dimensionColumn?: string
  crossFilterValues?: string[]
}

export interface BriefcaseChartTile extends BriefcaseTileFrame, BriefcaseSelection {
  visualType: ChartVisualType
  /** The charting library's option, as plain data. Absent: no rows. */
  chartOption?: Record<string, unknown>
  crossFilterRows?: BriefcaseCrossFilterRow[]
}

/** What the report aggregates again when the reader filters. */
export interface BriefcaseCrossFilterRow {
  /** Values by field name. */
  dimensions: Record<string, string>
  category: string
  series?: string
  value: number
  /** Scatter charts only, as `y` and `size`. */
  x?: number
  y?: number
  size?: number
  label?: string
}
