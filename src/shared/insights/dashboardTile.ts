import type { InsightDefinition } from './insightDefinition'
import type { InsightVisualType } from './visualType'

/** A copy of an insight's definition, placed on a dashboard. */
export interface DashboardTile extends InsightDefinition {
  id: string
  title: string
  /** Absent for a tile built directly on a data source. */
  sourceInsightId?: string
  visualType: InsightVisualType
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
