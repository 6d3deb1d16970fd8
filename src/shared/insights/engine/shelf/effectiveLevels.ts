import type { InsightEncoding } from '@/shared/insights/insightEncoding'
import type { ShelfItem } from '@/shared/insights/shelfItem'

/** The category hierarchy, outermost first. */
export const getEffectiveXLevels = ({ x, xLevels = [] }: InsightEncoding): ShelfItem[] =>
  xLevels.length > 0 ? xLevels : x ? [x] : []

/** The two members that hold a hierarchy. */
export const asXLevels = (levels: ShelfItem[]): Pick<InsightEncoding, 'x' | 'xLevels'> => ({
  x: levels[0],
  xLevels: levels.length > 0 ? levels : undefined,
})

/** A pivot without fields of its own lays a chart's categories in rows and its colours in columns. */
export const getPivotShelves = (encoding: InsightEncoding): { rows: ShelfItem[]; columns: ShelfItem[] } => {
  const { pivotRows, pivotColumns, color } = encoding
  return {
    rows: pivotRows?.length ? pivotRows : getEffectiveXLevels(encoding),
    columns: pivotColumns?.length ? pivotColumns : color ? [color] : [],
  }
}
