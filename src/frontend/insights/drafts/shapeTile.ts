/*
 * Gives a tile that has no fields its first visual, built from its rows, and resizes it to suit.
 */
import type { VisualContext } from '@/frontend/insights/visuals/visual'
import type { RowValues } from '@/shared/data/cellValue'
import type { DashboardTile } from '@/shared/insights/dashboardTile'
import { hasNoFields } from '@/shared/insights/engine/shelf/hasNoFields'
import { isSameData } from '@/shared/isSameData'
import { buildFirstVisual } from './buildFirstVisual'
import { defaultTileSize } from './newTile'

/** A tile without fields gets the visual that fits its first rows. A size that was changed meanwhile stays. */
export const shapeTile = (tile: DashboardTile, rows: RowValues[], context: VisualContext): DashboardTile => {
  if (!hasNoFields(tile)) return tile
  const { title, visualType, ...settings } = buildFirstVisual(tile.source, rows, context, tile)
  // Tiles can't hold a dashboard, so such a result leaves the tile untouched.
  if (visualType === 'dashboard') return tile
  const { layout, sourceInsightId } = tile
  const size = defaultTileSize(tile.visualType)
  // Laying the old visual's default size over the layout changes nothing if the size is still the
  // default. A kpi tile at 4 by 1 that becomes a pivot_grid then grows to 12 by 1; one with 5
  // columns or its own heightPx keeps its layout.
  const isUnsized = isSameData({ ...layout, ...size, heightPx: undefined }, layout)
  return {
    ...tile,
    ...settings,
    visualType,
    title: (!sourceInsightId && title) || tile.title,
    layout: isUnsized ? { ...layout, ...defaultTileSize(visualType) } : layout,
  }
}
