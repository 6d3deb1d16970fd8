import type { CalendarConfig } from './calendarConfig'
import type { DecompConfig } from './decompConfig'
import type { InsightEncoding } from './insightEncoding'
import type { InsightFilter } from './insightFilter'
import type { InsightSource } from './insightSource'
import type { MapConfig } from './mapConfig'
import type { ScorecardConfig } from './scorecardConfig'
import type { InsightVisualType } from './visualType'

/** A copy of an insight's definition, placed on a dashboard. */
export interface DashboardTile {
  id: string
  title: string
  /** Absent for a tile built directly on a data source. */
  sourceInsightId?: string
  visualType: InsightVisualType
  source: InsightSource
  encoding: InsightEncoding
  filters: InsightFilter[]
  mapConfig?: MapConfig
  decompConfig?: DecompConfig
  calendarConfig?: CalendarConfig
  scorecardConfig?: ScorecardConfig
  layout: TileLayout
  /** A click on one of its marks filters the other tiles. */
  crossFilterSource: boolean
  /** It follows the cross-filters of the other tiles. */
  crossFilterTarget: boolean
}

/** A place on the twelve-column grid. Tiles without `col` and `row` take the first free place, by `order`. */
export interface TileLayout {
  col?: number
  row?: number
  colSpan: number
  rowSpan: 1 | 2
  /** Absent: the height that goes with `rowSpan`. */
  heightPx?: number
  order: number
}
