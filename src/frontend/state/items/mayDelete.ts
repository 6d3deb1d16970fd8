import { holdsUnsavedWork } from '@/frontend/state/workbench/tabs/collectDirtyTabs'
import type { WorkspaceTab } from '@/frontend/state/workbench/tabs/workspaceTab'
import { useWorkbenchStore } from '@/frontend/state/workbench/workbenchStore'
import { confirm } from '@/frontend/ui/overlay/confirm'
import { type ExplorerItem, getItemLabel } from './explorerItem'

const showsItem = (tab: WorkspaceTab, item: ExplorerItem): boolean =>
  item.kind === 'insight'
    ? tab.kind === 'insight' && tab.insightTabId === item.insight.id
    : item.kind === 'worksheet' && tab.kind === 'worksheet' && tab.worksheetId === item.worksheet.id

/** The tab of an insight or a worksheet goes with it, so work in that tab is asked about first. */
export const mayDelete = async (item: ExplorerItem): Promise<boolean> => {
  const state = useWorkbenchStore.getState()
  if (!state.workspaceTabs.some((tab) => showsItem(tab, item) && holdsUnsavedWork(tab, state))) return true
  return confirm({
    title: `Delete "${getItemLabel(item)}"?`,
    text: 'It is open with unsaved changes, which will be lost too.',
    confirm: 'Delete',
    danger: true,
  })
}
