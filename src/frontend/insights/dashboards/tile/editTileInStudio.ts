import { findInsightScope } from '@/frontend/insights/insightScope'
import { useInsightsStore } from '@/frontend/insights/insightsStore'
import { useWorkbenchStore } from '@/frontend/state/workbench/workbenchStore'
import type { DashboardTile } from '@/shared/insights/dashboardTile'
import type { InsightRecord } from '@/shared/insights/insightRecord'

/** The same tile leads to the same tab again. */
const tileToInsight = (tile: DashboardTile, dashboard: InsightRecord): InsightRecord => {
  const { id, title, sourceInsightId, layout, crossFilterSource, crossFilterTarget, ...definition } = tile
  const now = new Date().toISOString()
  return {
    ...definition,
    id: `tile-edit-${id}`,
    schemaVersion: 1,
    connectionId: dashboard.connectionId,
    name: title,
    source: tile.source ?? dashboard.source,
    createdAt: now,
    updatedAt: now,
  }
}

/** Opens the insight that a tile follows, or else a copy of the tile. */
export const editTileInStudio = (tile: DashboardTile): void => {
  const { draft } = useInsightsStore.getState()
  const { savedInsights, dialect } = findInsightScope()
  if (!draft) return
  const insight = savedInsights.find(({ id }) => id === tile.sourceInsightId) ?? tileToInsight(tile, draft)
  void useWorkbenchStore.getState().openSavedInsightInTab(insight, dialect)
}
