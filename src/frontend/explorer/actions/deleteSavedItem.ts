import { deleteInsight } from '@/frontend/state/items/insightActions'
import { holdsUnsavedWork } from '@/frontend/state/workbench/tabs/collectDirtyTabs'
import type { WorkspaceTab } from '@/frontend/state/workbench/tabs/workspaceTab'
import { useWorkbenchStore } from '@/frontend/state/workbench/workbenchStore'
import { confirm } from '@/frontend/ui/overlay/confirm'
import type { InsightRecord } from '@/shared/insights/insightRecord'
import type { WorksheetSummary } from '@/shared/worksheets/worksheetSummary'

/** The item's tab goes with it, so work in that tab is asked about first. */
const mayDelete = async (name: string, showsItem: (tab: WorkspaceTab) => boolean): Promise<boolean> => {
  const state = useWorkbenchStore.getState()
  if (!state.workspaceTabs.some((tab) => showsItem(tab) && holdsUnsavedWork(tab, state))) return true
  return confirm({
    title: `Delete "${name}"?`,
    text: 'It is open with unsaved changes, which will be lost too.',
    confirm: 'Delete',
    danger: true,
  })
}

export const deleteExplorerWorksheet = async ({ id, name, isDraft }: WorksheetSummary): Promise<void> => {
  if (await mayDelete(name, (tab) => tab.kind === 'worksheet' && tab.worksheetId === id)) {
    await useWorkbenchStore.getState().deleteSavedWorksheet(id, isDraft)
  }
}

export const deleteExplorerInsight = async (insight: InsightRecord): Promise<void> => {
  if (await mayDelete(insight.name, (tab) => tab.kind === 'insight' && tab.insightTabId === insight.id)) {
    await deleteInsight(insight)
  }
}
