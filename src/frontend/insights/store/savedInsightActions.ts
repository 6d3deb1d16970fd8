/*
 * Lists, saves, renames, duplicates and deletes saved insights, and carries each change over to
 * the open sessions. The back end is asked first and the store changes only after it has answered,
 * so a failed call leaves the store as it was. Renames, duplicates, deletions and saves share one
 * set of turns, so that they don't overtake each other.
 */
import { useLibraryStore } from '@/frontend/library/libraryStore'
import { workbench } from '@/frontend/shell/workbench'
import { createTurns } from '@/shared/turns'
import type { InsightActionGroup } from './actionGroup'
import { createEmptyInsight } from './emptyInsight'
import type { InsightSession } from './insightSession'
import type { SavedInsightActions } from './insightsActions'
import type { InsightsState } from './insightsState'
import { changeUnedited } from './markEdited'
import { createSaveDraft } from './saveDraft'
import { createSavedList } from './savedList'
import { changeSessions, withoutSession } from './sessions'

/** The state once an insight is gone, together with what its tab held. */
const forgetInsight = (state: InsightsState, insightId: string): Partial<InsightsState> => {
  const { activeSessionKey, activeInsightId, sessions } = state
  const savedInsights = state.savedInsights.filter(({ id }) => id !== insightId)
  // The insight in front is replaced by an empty one; a parked session is removed from the map
  // instead.
  if (activeInsightId === insightId) {
    const lastMove = activeSessionKey === null ? state.lastMove : { from: activeSessionKey, to: null }
    // The rest of the empty session resets rows, errors and edits along with the draft.
    return { ...createEmptyInsight(), savedInsights, lastMove }
  }
  const parkedKey = Object.keys(sessions).find((key) => sessions[key]?.activeInsightId === insightId)
  return parkedKey === undefined
    ? { savedInsights }
    : {
        savedInsights,
        sessions: withoutSession(sessions, parkedKey),
        lastMove: { from: parkedKey, to: null },
      }
}

export const createSavedInsightActions: InsightActionGroup<SavedInsightActions> = (set, get) => {
  const savedList = createSavedList(set, get)
  // Has to be the same instance for all four actions, or a save could send a name that a rename
  // has just replaced.
  const inTurn = createTurns()

  return {
    loadSavedInsights: savedList.load,
    ...createSaveDraft(set, get, savedList, inTurn),

    renameInsight: inTurn(async (insightId, newName) => {
      const trimmed = newName.trim()
      // A blank name isn't sent to the back end, and the result is null.
      const renamed = trimmed ? await workbench.insights.rename(insightId, trimmed) : null
      if (!renamed) return null
      const { name } = renamed
      const isRenamed = ({ activeInsightId }: InsightSession) => activeInsightId === insightId
      // The name goes into the draft, its unedited state and the draft being saved. Unsaved edits
      // stay, and the rename itself doesn't count as one.
      const takeName = (session: InsightSession) => changeUnedited(session, (draft) => ({ ...draft, name }))
      set((state) => ({
        ...changeSessions(state, isRenamed, takeName),
        savedInsights: state.savedInsights.map((insight) => (insight.id === insightId ? renamed : insight)),
      }))
      return renamed
    }),

    duplicateInsight: inTurn(async (insightId) => {
      const copy = await workbench.insights.duplicate(insightId)
      if (copy) await savedList.add(copy)
      return copy
    }),

    deleteInsight: inTurn(async (insightId) => {
      // Looked up before forgetInsight takes it off the list, as the library needs its connection.
      const insight = get().savedInsights.find(({ id }) => id === insightId)
      await workbench.insights.delete(insightId)
      if (insight) {
        useLibraryStore.getState().removeMruItem(insight.connectionId, 'insights', insightId)
      }
      set((state) => forgetInsight(state, insightId))
    }),
  }
}
