/*
 * Opens, renames, copies and deletes saved insights through the stores. Each action runs inside
 * attempt, together with the text for its failure, and hands back an Outcome. Success toasts come
 * after the awaited store call, so a rejected call never reports success.
 */
import { useInsightsStore } from '@/frontend/insights/insightsStore'
import { refreshShown } from '@/frontend/insights/refreshShown'
import { useLibraryStore } from '@/frontend/library/libraryStore'
import { attempt, showToast } from '@/frontend/shell/toasts'
import { useWorkbenchStore } from '@/frontend/state/workbench/workbenchStore'
import type { InsightRecord } from '@/shared/insights/insightRecord'
import type { Outcome } from '@/shared/outcome'
import { currentSource } from './currentSource'

export const refreshInsight = (insight: InsightRecord): Promise<Outcome> =>
  attempt('Failed to refresh insight', async () => {
    const { dialect } = currentSource()
    const { workspaceTabs, openSavedInsightInTab } = useWorkbenchStore.getState()
    // Judged by the tabs as they were before the open call. Afterwards a newly opened insight
    // would count as open too and be refreshed for nothing.
    const isOpen = workspaceTabs.some((tab) => tab.kind === 'insight' && tab.insightTabId === insight.id)
    await openSavedInsightInTab(insight, dialect)
    // refreshShown is not told which insight is meant, so the tab has to be opened first.
    if (isOpen) await refreshShown()
  })

export const renameInsight = (insightId: string, name: string): Promise<Outcome> =>
  attempt('Failed to rename insight', async () => {
    const renamed = await useInsightsStore.getState().renameInsight(insightId, name)
    // No record back means no toast. The name comes from the returned record, not from the
    // argument.
    if (renamed) showToast(`Renamed to "${renamed.name}"`, 'success')
  })

/** The message names the copy, unless another name is given. */
export const duplicateInsight = (insightId: string, shownName?: string): Promise<Outcome> =>
  attempt('Failed to duplicate insight', async () => {
    const copy = await useInsightsStore.getState().duplicateInsight(insightId)
    if (copy) showToast(`Duplicated "${shownName ?? copy.name}"`, 'success')
  })

export const deleteInsight = (
  { id, connectionId }: InsightRecord,
  message = 'Insight deleted',
): Promise<Outcome> =>
  attempt('Failed to delete insight', async () => {
    await useInsightsStore.getState().deleteInsight(id)
    // Runs only once the delete has succeeded, so a failed one keeps its star. The connection is
    // the insight's own, which need not be the active one.
    useLibraryStore.getState().removeFavorite(connectionId, { kind: 'insight', id })
    showToast(message)
  })
