import { useInsightsStore } from '@/frontend/insights/insightsStore'
import { useLibraryStore } from '@/frontend/library/libraryStore'
import type { GetWorkbench } from '@/frontend/state/workbench/actionGroup'
import { inQueryTurn } from '@/frontend/state/workbench/savedQueries/queryTurns'

/** What is saved for a connection. Each load reports its own failure. */
export const loadConnectionItems = async (connectionId: string, get: GetWorkbench): Promise<void> => {
  const savedQueries = get().refreshSavedQueries(connectionId)
  // A save waits until it is known whether its query has changed since, as with a project.
  void inQueryTurn(() => savedQueries)()
  await Promise.all([
    savedQueries,
    useInsightsStore.getState().loadSavedInsights(connectionId),
    get().loadSavedWorksheets(connectionId),
    useLibraryStore.getState().loadConnectionLibrary(connectionId),
  ])
}
