import { useInsightsStore } from '@/frontend/insights/insightsStore'
import { useLibraryStore } from '@/frontend/library/libraryStore'
import type { GetWorkbench } from '@/frontend/state/workbench/actionGroup'

/** What is saved for a connection. Each load reports its own failure. */
export const loadConnectionItems = async (connectionId: string, get: GetWorkbench): Promise<void> => {
  await Promise.all([
    get().refreshSavedQueries(connectionId),
    useInsightsStore.getState().loadSavedInsights(connectionId),
    get().loadSavedWorksheets(connectionId),
    useLibraryStore.getState().loadConnectionLibrary(connectionId),
  ])
}
