import { hasOwnRows } from '@/frontend/insights/drafts/hasOwnRows'
import type { SqlDialect } from '@/shared/data/sqlDialect'
import type { GetInsights, SetInsights } from './actionGroup'
import type { InsightSession } from './insightSession'
import { loadDataset } from './loadDataset'
import { loadTiles } from './loadTiles'
import { loadScorecardSources } from './scorecardSourceActions'
import { changeSessions, listHomes } from './sessions'
import { syncTiles } from './syncTiles'

export const showStored = async (
  set: SetInsights,
  get: GetInsights,
  connectionId: string,
  dialect: SqlDialect,
): Promise<void> => {
  const isOfConnection = ({ draft }: InsightSession) => draft.connectionId === connectionId
  set((state) =>
    changeSessions(
      state,
      (session) => isOfConnection(session) && !session.dirty,
      ({ activeInsightId }) => {
        const stored = state.savedInsights.find(({ id }) => id === activeInsightId)
        return stored ? syncTiles({ draft: stored, tilesSyncedAt: '' }, state.savedInsights) : {}
      },
    ),
  )
  const loads = listHomes(get())
    .filter(isOfConnection)
    .flatMap(({ homeId, draft }) =>
      draft.visualType === 'dashboard'
        ? [loadTiles(set, get, { homeId, tiles: draft.tiles ?? [], dialect })]
        : [
            hasOwnRows(draft.source) && loadDataset(set, get, dialect, homeId),
            loadScorecardSources(set, get, { homeId, settings: draft, dialect, force: true }),
          ],
    )
  await Promise.all(loads)
}
