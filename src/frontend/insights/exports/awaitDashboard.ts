import { useInsightsStore } from '@/frontend/insights/insightsStore'
import type { InsightSession } from '@/frontend/insights/store/insightSession'
import { findHome } from '@/frontend/insights/store/sessions'

const isLoading = ({ draft, tileDatasets, scorecardSourcesLoading }: InsightSession): boolean =>
  scorecardSourcesLoading || (draft.tiles ?? []).some(({ id }) => tileDatasets[id]?.loading !== false)

/** Waits until all tiles of the dashboard in front have loaded or failed, even if the user leaves its tab. */
export const awaitDashboard = (): Promise<InsightSession> => {
  const { homeId } = useInsightsStore.getState()
  return new Promise((resolve, reject) => {
    const look = () => {
      const session = findHome(useInsightsStore.getState(), homeId)
      if (session && isLoading(session)) return
      unsubscribe()
      if (session) resolve(session)
      else reject(new Error('The dashboard was closed before its tiles had loaded.'))
    }
    const unsubscribe = useInsightsStore.subscribe(look)
    look()
  })
}
