/*
 * Puts the saved records back into the open insights of one connection, in front or in the
 * background, and then starts loading for that connection. Insights with unsaved edits are passed
 * over, so nothing typed is lost.
 */
import type { SqlDialect } from '@/shared/data/sqlDialect'
import type { GetInsights, SetInsights } from './actionGroup'
import { loadOpenInsights } from './loadOpenInsights'
import { changeSessions } from './sessions'
import { syncTiles } from './syncTiles'

export const showStored = async (
  set: SetInsights,
  get: GetInsights,
  connectionId: string,
  dialect: SqlDialect,
): Promise<void> => {
  set((state) =>
    changeSessions(
      state,
      ({ draft, dirty }) => draft.connectionId === connectionId && !dirty,
      ({ activeInsightId }) => {
        const stored = state.savedInsights.find(({ id }) => id === activeInsightId)
        // An insight without a saved record gets an empty change and stays as it is.
        if (!stored) return {}
        return {
          ...syncTiles(
            { draft: stored, untouched: null, sent: null, tilesSyncedAt: '' },
            state.savedInsights,
          ),
          tried: null,
        }
      },
    ),
  )
  await loadOpenInsights(set, get, { connectionId, dialect, onlyMissing: false })
}
