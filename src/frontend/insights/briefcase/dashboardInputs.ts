/*
 * Joins the tiles of a dashboard with what the session has loaded for them and gives one report
 * input per placed tile. The resolved grid decides order and size, the entry in `tileDatasets`
 * supplies the rows, and the cross-filters are worked out for each tile separately.
 */
import type { WorkingInsight } from '@/frontend/insights/store/insightSession'
import { findKnownCrossFilters, getTileEffectiveFilters } from '@/shared/insights/dashboard/crossFilters'
import { bottomOf, inReadingOrder, resolveDashboardGrid } from '@/shared/insights/dashboard/grid'
import { rowUnitsToHeightPx } from '@/shared/insights/dashboard/tileSize'
import type { DashboardTile } from '@/shared/insights/dashboardTile'
import type { BriefcaseTileInput } from './tileInput'

type Loaded = Pick<WorkingInsight, 'tileDatasets' | 'crossFilters' | 'scorecardSources'>

/**
 * A report lets its tiles flow. To fall where they stand on the dashboard they go in reading order, and a tile
 * takes two rows where another begins beside it further down.
 */
export const buildDashboardInputs = (
  tiles: DashboardTile[],
  { tileDatasets, crossFilters, scorecardSources }: Loaded,
): BriefcaseTileInput[] => {
  const rects = [...resolveDashboardGrid(tiles).values()].sort(inReadingOrder)
  return rects.flatMap((rect) => {
    const tile = tiles.find(({ id }) => id === rect.id)
    if (!tile) return []
    const { id, title, crossFilterSource, crossFilterTarget } = tile
    // Without a dataset the rows become an empty list and `isUnread` is set, so a failed load
    // stays distinct from a query that found nothing.
    const entry = tileDatasets[id]
    // A rect from row 0 with its bottom at 16 is tall if another begins at row 9, but not if that
    // one begins at 0 or 16.
    const isTall = rects.some(({ row }) => row > rect.row && row < bottomOf(rect))
    return {
      ...tile,
      frame: {
        id,
        title,
        colSpan: rect.colSpan,
        rowSpan: isTall ? 2 : 1,
        heightPx: rowUnitsToHeightPx(rect.rowUnits),
        crossFilterSource,
        crossFilterTarget,
      },
      rows: entry?.dataset?.rows ?? [],
      isUnread: !entry?.dataset,
      rowsTruncated: entry?.dataset?.truncated,
      filters: getTileEffectiveFilters(tile, entry, crossFilters),
      crossFilters: findKnownCrossFilters(tile, crossFilters),
      classifiedFields: entry?.classifiedFields,
      scorecardSources,
    }
  })
}
