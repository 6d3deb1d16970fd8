import { findInsightScope } from '@/frontend/insights/insightScope'
import { useInsightsStore } from '@/frontend/insights/insightsStore'
import { isDraftOfTile, tileToDraft } from '@/frontend/insights/tileDraft'
import { useWorkbenchStore } from '@/frontend/state/workbench/workbenchStore'
import type { DashboardTile } from '@/shared/insights/dashboardTile'

/** Opens the tile's insight, or else a copy of the tile, which the tile follows once it is saved. */
export const editTileInStudio = (tile: DashboardTile): void => {
  const { draft } = useInsightsStore.getState()
  const { savedInsights, dialect } = findInsightScope()
  if (!draft) return
  const insight =
    savedInsights.find(({ id }) => id === tile.sourceInsightId) ??
    savedInsights.find((saved) => isDraftOfTile(saved, tile)) ??
    tileToDraft(tile, draft)
  void useWorkbenchStore.getState().openSavedInsightInTab(insight, dialect)
}
