import { isDraftOfTile } from '@/frontend/insights/tileDraft'
import { syncDashboardTilesFromInsights } from '@/shared/insights/dashboard/syncTiles'
import type { InsightRecord } from '@/shared/insights/insightRecord'
import type { InsightSession } from './insightSession'
import type { InsightsState } from './insightsState'
import { changeUnedited, markEdited } from './markEdited'
import { changeSessions } from './sessions'

type Synced = Pick<InsightSession, 'draft' | 'untouched' | 'sent' | 'tilesSyncedAt'>

const later = (a: string, b: string): string => (a > b ? a : b)

const withSyncedTiles = (
  draft: InsightRecord,
  insights: InsightRecord[],
  since?: string,
  earlier?: InsightRecord,
): InsightRecord => {
  const tiles = draft.tiles && syncDashboardTilesFromInsights(draft.tiles, insights, since, earlier)
  return tiles === draft.tiles ? draft : { ...draft, tiles }
}

/** A newly saved insight updates its tiles once: what the user changes there afterwards stays. */
export const syncTiles = (session: Synced, insights: InsightRecord[]): Synced => {
  const { tilesSyncedAt } = session
  return {
    ...changeUnedited(session, (draft) =>
      withSyncedTiles(draft, insights, later(draft.updatedAt, tilesSyncedAt)),
    ),
    tilesSyncedAt: insights.map(({ updatedAt }) => updatedAt).reduce(later, tilesSyncedAt),
  }
}

/** A saved insight as it is opened. */
export const openStored = (draft: InsightRecord, insights: InsightRecord[]): Synced =>
  syncTiles({ draft, untouched: null, sent: null, tilesSyncedAt: '' }, insights)

/** Updates the open dashboards with a saved insight. This doesn't count as an edit of theirs. */
export const passOnToTiles = (state: InsightsState, saved: InsightRecord): Partial<InsightsState> => {
  const earlier = state.savedInsights.find(({ id }) => id === saved.id)
  return changeSessions(
    state,
    ({ draft }) => draft.tiles?.some(({ sourceInsightId }) => sourceInsightId === saved.id) ?? false,
    (dashboard) => changeUnedited(dashboard, (draft) => withSyncedTiles(draft, [saved], '', earlier)),
  )
}

/** A tile that was opened as an insight follows it from its first save on. */
export const linkToTile = (
  state: InsightsState,
  sent: InsightRecord,
  { id: sourceInsightId }: InsightRecord,
): Partial<InsightsState> =>
  changeSessions(
    state,
    ({ draft }) => draft.tiles?.some((tile) => isDraftOfTile(sent, tile)) ?? false,
    (dashboard) =>
      markEdited(dashboard, {
        ...dashboard.draft,
        tiles: dashboard.draft.tiles?.map((tile) =>
          isDraftOfTile(sent, tile) ? { ...tile, sourceInsightId } : tile,
        ),
      }),
  )
