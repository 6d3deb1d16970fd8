/*
 * Builds the entries of the tab context menu from the tabs at the moment it is called. Without a
 * target there is only the entry that closes all; with one, the entries for that tab come first.
 * Choosing an entry calls the workbench store by tab id.
 */
import { Copy, Pin, PinOff, X } from 'lucide-react'
import { useRoleStore } from '@/frontend/roles/roleStore'
import type { WorkspaceTab } from '@/frontend/state/workbench/tabs/workspaceTab'
import { useWorkbenchStore } from '@/frontend/state/workbench/workbenchStore'
import type { MenuEntries } from '@/frontend/ui/overlay/menuEntry'

/** The context menu of a tab, or of the bar around the tabs. */
export const tabMenu = (contentTabs: WorkspaceTab[], target?: WorkspaceTab): MenuEntries => {
  const store = useWorkbenchStore.getState()
  // Decides which bulk entries are disabled. If every tab is pinned the list is empty, and all
  // three are.
  const closeableTabs = contentTabs.filter(({ isPinned }) => !isPinned)
  const closeAll = {
    label: 'Close All Tabs',
    disabled: closeableTabs.length === 0,
    onSelect: () => store.closeAllWorkspaceTabs(),
  }
  if (!target) return [closeAll]
  const { id, kind, isPinned } = target
  // Positions count pinned tabs too. With A, B and C open and B the target, C has index 2 against
  // 1, so it lies to the right.
  const isRightOfTarget = (tab: WorkspaceTab) => contentTabs.indexOf(tab) > contentTabs.indexOf(target)
  return [
    {
      icon: isPinned ? PinOff : Pin,
      label: isPinned ? 'Unpin Tab' : 'Pin Tab',
      onSelect: () => store.togglePinWorkspaceTab(id),
    },
    kind === 'sql' &&
      useRoleStore.getState().capabilities.showSqlEditor && {
        icon: Copy,
        label: 'Duplicate Query',
        onSelect: () => store.duplicateWorkspaceSqlTab(id),
      },
    { kind: 'separator' },
    { icon: X, label: 'Close', onSelect: () => store.closeWorkspaceTab(id) },
    {
      label: 'Close Others',
      disabled: closeableTabs.every((tab) => tab.id === id),
      onSelect: () => store.closeOtherWorkspaceTabs(id),
    },
    {
      label: 'Close Tabs to the Right',
      disabled: !closeableTabs.some(isRightOfTarget),
      onSelect: () => store.closeWorkspaceTabsToRight(id),
    },
    { kind: 'separator' },
    closeAll,
  ]
}
