import type { DashboardTile } from '@/shared/insights/dashboardTile'
import type { InsightRecord } from '@/shared/insights/insightRecord'

const PREFIX = 'tile-edit-'

/** A tile that follows no insight, opened as one. The same tile leads to the same tab again. */
export const tileToDraft = (tile: DashboardTile, dashboard: InsightRecord): InsightRecord => {
  const { id, title, sourceInsightId, layout, crossFilterSource, crossFilterTarget, ...definition } = tile
  const now = new Date().toISOString()
  return {
    ...definition,
    id: PREFIX + id,
    schemaVersion: 1,
    connectionId: dashboard.connectionId,
    name: title,
    source: tile.source ?? dashboard.source,
    createdAt: now,
    updatedAt: now,
  }
}

/** Earlier versions saved such drafts under their first id: those are insights now. */
export const isTileDraft = ({ id }: InsightRecord, savedInsights: InsightRecord[]): boolean =>
  id.startsWith(PREFIX) && savedInsights.every((saved) => saved.id !== id)

export const isDraftOfTile = ({ id }: InsightRecord, tile: DashboardTile): boolean => id === PREFIX + tile.id
