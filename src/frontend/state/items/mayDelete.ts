import { Trash2 } from 'lucide-react'
import { holdsUnsavedWork } from '@/frontend/state/workbench/tabs/collectDirtyTabs'
import type { WorkspaceTab } from '@/frontend/state/workbench/tabs/workspaceTab'
import { useWorkbenchStore } from '@/frontend/state/workbench/workbenchStore'
import { confirm } from '@/frontend/ui/overlay/confirm'
import type { MenuAction } from '@/frontend/ui/overlay/menuEntry'
import { type ExplorerItem, getItemLabel } from './explorerItem'

const showsItem = (tab: WorkspaceTab, item: ExplorerItem): boolean =>
  item.kind === 'insight'
    ? tab.kind === 'insight' && tab.insightTabId === item.insight.id
    : item.kind === 'worksheet' && tab.kind === 'worksheet' && tab.worksheetId === item.worksheet.id

/** The tab of an insight or a worksheet goes with it, and so does the work in that tab. */
const holdsEdits = (item: ExplorerItem): boolean => {
  const state = useWorkbenchStore.getState()
  return state.workspaceTabs.some((tab) => showsItem(tab, item) && holdsUnsavedWork(tab, state))
}

const questionOf = (item: ExplorerItem) => ({
  title: `Delete "${getItemLabel(item)}"?`,
  text: holdsEdits(item) ? 'It is open with unsaved changes, which will be lost too.' : undefined,
})

/** The delete entry of an item's menu. It asks in the menu before it runs. */
export const deleteEntry = (item: ExplorerItem, onSelect: () => void, label = 'Delete'): MenuAction => {
  const { title, text = '' } = questionOf(item)
  return { icon: Trash2, label, danger: true, question: `${title} ${text}`, confirm: 'Delete', onSelect }
}

/** Asks in a dialog, for a delete button outside a menu. */
export const mayDelete = (item: ExplorerItem): Promise<boolean> =>
  confirm({ ...questionOf(item), confirm: 'Delete', danger: true })

/** For items that the user has agreed to delete: asks only about unsaved work in their tabs. */
export const mayLoseEdits = async (items: readonly ExplorerItem[]): Promise<boolean> => {
  const edited = items.filter(holdsEdits)
  if (edited.length === 0) return true
  return confirm({
    title: 'Delete unsaved changes too?',
    text: `There are some in: ${edited.map(getItemLabel).join(', ')}.`,
    confirm: 'Delete',
    danger: true,
  })
}
