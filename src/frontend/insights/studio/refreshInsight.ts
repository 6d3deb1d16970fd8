import { useInsightsStore } from '@/frontend/insights/insightsStore'
import { refreshShown } from '@/frontend/insights/refreshShown'
import type { InsightsState } from '@/frontend/insights/store/insightsState'
import { hasOwnMetrics } from '@/frontend/insights/visuals/scorecard/scorecardType'
import { hasOwnRows } from '@/shared/insights/source/hasOwnRows'

export const isRefreshing = (state: InsightsState): boolean =>
  state.datasetLoading || state.scorecardSourcesLoading

export const canRefresh = (state: InsightsState): boolean =>
  state.draft !== null &&
  (hasOwnRows(state.draft.source) || hasOwnMetrics(state.draft)) &&
  !isRefreshing(state)

/** Reads the rows again. */
export const refreshInsight = (): void => {
  if (canRefresh(useInsightsStore.getState())) void refreshShown()
}
