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
export const mayDelete = async (...items: ExplorerItem[]): Promise<boolean> => {
  const state = useWorkbenchStore.getState()
  const unsaved = items
    .filter((item) => state.workspaceTabs.some((tab) => showsItem(tab, item) && holdsUnsavedWork(tab, state)))
    .map(getItemLabel)
  if (unsaved.length === 0) return true
  const isAlone = items.length === 1
  return confirm({
    title: isAlone ? `Delete "${unsaved[0]}"?` : `Delete ${items.length} items?`,
    text: isAlone
      ? 'It is open with unsaved changes, which will be lost too.'
      : `Unsaved changes will be lost too, in: ${unsaved.join(', ')}.`,
    confirm: 'Delete',
    danger: true,
  })
}
