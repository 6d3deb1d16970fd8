import { useInsightsStore } from '@/frontend/insights/insightsStore'
import type { InsightSession } from '@/frontend/insights/store/insightSession'
import { findHome } from '@/frontend/insights/store/sessions'

const isLoading = ({
  draft,
  tileDatasets,
  datasetLoading,
  scorecardSourcesLoading,
}: InsightSession): boolean =>
  datasetLoading ||
  scorecardSourcesLoading ||
  (draft.tiles ?? []).some(({ id }) => tileDatasets[id]?.loading !== false)

/** Waits until all that the insight or dashboard in front shows has loaded or failed, even if the user leaves its tab. */
export const awaitInsight = (): Promise<InsightSession> => {
  const { homeId } = useInsightsStore.getState()
  return new Promise((resolve, reject) => {
    const look = () => {
      const session = findHome(useInsightsStore.getState(), homeId)
      if (session && isLoading(session)) return
      unsubscribe()
      // The window draws first what has just come: some exports take its drawing.
      if (session) setTimeout(resolve, 0, session)
      else reject(new Error('It was closed before it had loaded.'))
    }
    const unsubscribe = useInsightsStore.subscribe(look)
    look()
  })
}
