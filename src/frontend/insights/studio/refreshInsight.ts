import { hasOwnRows } from '@/frontend/insights/drafts/hasOwnRows'
import { useInsightsStore } from '@/frontend/insights/insightsStore'
import type { InsightsState } from '@/frontend/insights/store/insightsState'
import { useWorkbenchStore } from '@/frontend/state/workbench/workbenchStore'

export const canRefresh = ({ draft, datasetLoading }: InsightsState): boolean =>
  draft !== null && hasOwnRows(draft.source) && !datasetLoading

/** Reads the rows again. */
export const refreshInsight = (): void => {
  const { refreshActiveDataset, ...state } = useInsightsStore.getState()
  if (canRefresh(state)) void refreshActiveDataset(useWorkbenchStore.getState().catalog?.dialect)
}
