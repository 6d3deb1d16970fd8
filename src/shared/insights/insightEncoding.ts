import type { ChartColorConfig } from './colorConfig'
import type { ShelfItem } from './shelfItem'

/** The shelves of an insight and how its marks are drawn. */
export interface InsightEncoding {
  x?: ShelfItem
  /** The category hierarchy, outermost first; its first entry equals `x`. Absent or empty: `x` alone. */
  xLevels?: ShelfItem[]
  /** The measures. None makes a chart count rows. */
  y: ShelfItem[]
  color?: ShelfItem
  size?: ShelfItem
  tooltip?: ShelfItem[]
  /** Absent: `stacked` for stacked bars, else `grouped`. */
  stackMode?: 'grouped' | 'stacked' | 'percent'
  /** Absent: the visual's own order. */
  sortBy?: CategorySort
  kpiComparison?: ShelfItem
  kpiTrendDate?: ShelfItem
  pivotRows?: ShelfItem[]
  pivotColumns?: ShelfItem[]
  pivotOptions?: PivotOptions
  /** Absent: true. */
  showLegend?: boolean
  smoothLine?: boolean
  showDataLabels?: boolean
  colorConfig?: ChartColorConfig
}

export interface CategorySort {
  /** By category (`x`) or by a measure (`y`). */
  target: 'x' | 'y'
  direction: 'asc' | 'desc'
  /** Which measure; absent: the first. */
  measureIndex?: number
  /** Absent: all categories, but 8 for pies and donuts. */
  topN?: number
  /** Fold the categories beyond `topN` into "Other". Absent: true. */
  groupOther?: boolean
}

/** Each is on unless false. */
export interface PivotOptions {
  showSubtotals?: boolean
  showGrandTotal?: boolean
  showDataBars?: boolean
}
