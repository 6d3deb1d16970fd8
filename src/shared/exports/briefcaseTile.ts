import type { DateBucket } from '@/shared/insights/dateBucket'
import type { ChartVisualType, MapVisualType } from '@/shared/insights/visualType'
import type {
  BriefcaseCalendar,
  BriefcaseChartWording,
  BriefcaseDecomp,
  BriefcaseGeoStatic,
  BriefcaseKpi,
  BriefcasePivot,
  BriefcaseScorecard,
} from './briefcaseBlocks'

export const BRIEFCASE_MAX_ROWS_PER_TILE = 25_000

/** One visual of the report with its finished values, such as `pivot`, which are absent without rows. */
export type BriefcaseTile =
  | BriefcaseChartTile
  | (BriefcaseTileFrame & { visualType: 'kpi'; kpis?: BriefcaseKpi[] })
  | (BriefcaseTileFrame & BriefcaseSelection & { visualType: 'pivot_grid'; pivot?: BriefcasePivot })
  | (BriefcaseTileFrame & { visualType: 'scorecard'; scorecard: BriefcaseScorecard })
  | (BriefcaseTileFrame & BriefcaseSelection & { visualType: 'decomp'; decomp?: BriefcaseDecomp })
  | (BriefcaseTileFrame & { visualType: 'calendar'; calendar?: BriefcaseCalendar })
  /** Empty when the map gave no picture. */
  | (BriefcaseTileFrame & { visualType: MapVisualType; geoStatic?: BriefcaseGeoStatic })

export interface BriefcaseTileFrame {
  id: string
  title: string
  /** What its reader has to know of its figures. */
  subtitle?: string
  /** Of twelve columns. */
  colSpan: number
  rowSpan: 1 | 2
  heightPx?: number
  /** Clicks on this tile filter the others. On unless false, like the next. */
  crossFilterSource?: boolean
  crossFilterTarget?: boolean
}

/** The field that a click on the tile's marks filters by, and its values in the tile. */
export interface BriefcaseSelection {
  dimensionColumn?: string
  crossFilterValues?: string[]
  /** How the tile groups its dates. A date filter applies only if it was set with the same grouping. */
  dateBuckets?: BriefcaseDimension[]
}

export interface BriefcaseDimension {
  field: string
  /** Absent: the exact values. */
  dateBucket?: DateBucket
}

export interface BriefcaseChartTile extends BriefcaseTileFrame, BriefcaseSelection {
  visualType: ChartVisualType
  /** The charting library's option, as plain data. Absent: no rows. */
  chartOption?: Record<string, unknown>
  chartWording?: BriefcaseChartWording
  crossFilterRows?: BriefcaseCrossFilterRow[]
}

/** One mark of a chart as it is drawn: the report picks among these when the reader filters, and sums nothing. */
export interface BriefcaseCrossFilterRow {
  /** Labels by field name. */
  dimensions: Record<string, string>
  category: string
  series?: string
  value: number
}
