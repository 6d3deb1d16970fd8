import { refreshSources } from '@/frontend/federation/freshSources'
import { useInsightsStore } from '@/frontend/insights/insightsStore'
import { showToast } from '@/frontend/shell/toasts'
import { useWorkbenchStore } from '@/frontend/state/workbench/workbenchStore'

/** For a "Refresh" of the user's: reads the insight or dashboard in front anew, in a sandbox from its sources on. */
export const refreshShown = async (): Promise<void> => {
  const { draft, refreshActiveDataset } = useInsightsStore.getState()
  if (!draft) return
  const unread = refreshSources(draft.connectionId)
  await refreshActiveDataset(useWorkbenchStore.getState().catalog?.dialect)
  const problem = await unread
  if (problem) showToast(problem, 'error')
}
