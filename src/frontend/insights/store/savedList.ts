import { reportFailedList } from '@/frontend/shell/toasts'
import { workbench } from '@/frontend/shell/workbench'
import type { InsightRecord } from '@/shared/insights/insightRecord'
import { createLatestRequest } from '@/shared/latestRequest'
import type { GetInsights, SetInsights } from './actionGroup'

export type SavedList = ReturnType<typeof createSavedList>

/** The saved insights of the active connection. Those of another one, such as a sandbox, never take their place. */
export const createSavedList = (set: SetInsights, get: GetInsights) => {
  const reads = createLatestRequest()

  const read = async (connectionId: string, whenFailed: () => InsightRecord[]): Promise<void> => {
    const isLatest = reads.begin()
    const listed = await workbench.insights.list(connectionId).catch(reportFailedList('insights', null))
    const savedInsights = listed ?? whenFailed()
    if (isLatest() && connectionId === get().savedInsightsConnectionId) set({ savedInsights })
  }

  return {
    load: async (connectionId: string | null): Promise<void> => {
      if (connectionId !== get().savedInsightsConnectionId) {
        set({ savedInsights: [], savedInsightsConnectionId: connectionId })
      }
      if (connectionId !== null) await read(connectionId, () => [])
    },

    /** Shows what was just stored, also when the list can't be read again. */
    add: async (stored: InsightRecord): Promise<void> => {
      const { savedInsightsConnectionId, savedInsights } = get()
      if (stored.connectionId !== savedInsightsConnectionId) return
      set({ savedInsights: [stored, ...savedInsights.filter(({ id }) => id !== stored.id)] })
      await read(stored.connectionId, () => get().savedInsights)
    },
  }
}
