import { useInsightsStore } from '@/frontend/insights/insightsStore'
import { useLibraryStore } from '@/frontend/library/libraryStore'
import { reportFailure, showToast } from '@/frontend/shell/toasts'
import { useWorkbenchStore } from '@/frontend/state/workbench/workbenchStore'
import type { InsightRecord } from '@/shared/insights/insightRecord'
import { currentSource } from './currentSource'

/** Runs one of the insight store's actions, which leave it to their callers to tell of a failure. */
const attempt = async (whenFailed: string, act: () => Promise<void>) => {
  try {
    await act()
  } catch (error) {
    reportFailure(error, whenFailed)
  }
}

export const refreshInsight = (insight: InsightRecord): Promise<void> =>
  attempt('Failed to refresh insight', async () => {
    const { dialect } = currentSource()
    const { workspaceTabs, openSavedInsightInTab } = useWorkbenchStore.getState()
    const isOpen = workspaceTabs.some((tab) => tab.kind === 'insight' && tab.insightTabId === insight.id)
    await openSavedInsightInTab(insight, dialect)
    if (isOpen) await useInsightsStore.getState().refreshActiveDataset(dialect)
  })

export const renameInsight = (insightId: string, name: string): Promise<void> =>
  attempt('Failed to rename insight', async () => {
    const renamed = await useInsightsStore.getState().renameInsight(insightId, name)
    if (renamed) showToast(`Renamed to "${renamed.name}"`, 'success')
  })

export const duplicateInsight = (insightId: string): Promise<void> =>
  attempt('Failed to duplicate insight', async () => {
    const copy = await useInsightsStore.getState().duplicateInsight(insightId)
    if (copy) showToast(`Duplicated "${copy.name}"`, 'success')
  })

export const deleteInsight = ({ id, connectionId }: InsightRecord): Promise<void> =>
  attempt('Failed to delete insight', async () => {
    await useInsightsStore.getState().deleteInsight(id)
    useLibraryStore.getState().removeFavorite(connectionId, { kind: 'insight', id })
    showToast('Insight deleted')
  })
