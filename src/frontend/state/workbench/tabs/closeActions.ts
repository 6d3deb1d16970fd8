/*
 * Closes workspace tabs, singly or in groups. The tabs that may go are picked first, then unsaved
 * work is asked about, then a running statement, and closeTabs comes last. The question about
 * unsaved work ends the call: its prompt keeps the tab ids, and the answer comes back through
 * closeWorkspaceTab, with force if the work is to be discarded.
 */
import { useRoleStore } from '@/frontend/roles/roleStore'
import type { ActionGroup } from '@/frontend/state/workbench/actionGroup'
import type { TabActions } from '@/frontend/state/workbench/workbenchActions'
import { confirmOnce } from '@/frontend/ui/overlay/confirm'
import { closeTabs, findRunningSql, releaseWizardSource } from './closeTabs'
import { collectDirtyTabs } from './collectDirtyTabs'
import { isTabShown } from './revealTabs'
import { raiseTabClosePrompt } from './tabClosePrompt'
import type { WorkspaceTab } from './workspaceTab'

type CloseActions = Pick<
  TabActions,
  'closeWorkspaceTab' | 'closeOtherWorkspaceTabs' | 'closeWorkspaceTabsToRight' | 'closeAllWorkspaceTabs'
>

/**
 * Holds even with force: the overview and pinned tabs don't close through these actions.
 */
const isClosable = (tab: WorkspaceTab): boolean => tab.kind !== 'overview' && !tab.isPinned

export const createCloseActions: ActionGroup<CloseActions> = (set, get) => {
  // True means that a prompt is up and the caller must stop. The prompt gets the ids of all
  // closing tabs, not just the dirty ones, so that one answer covers the whole group.
  const asksAboutUnsavedWork = (closing: WorkspaceTab[]): boolean => {
    const dirtyTabs = collectDirtyTabs(closing, get())
    if (dirtyTabs.length === 0) return false
    raiseTabClosePrompt({ tabIds: closing.map(({ id }) => id), dirtyTabs }, set, get)
    return true
  }

  /** Asks first when a statement would end with its tab. */
  const close = (closing: WorkspaceTab[], nextTabId?: string) => {
    // The question names the first running statement found, but a yes closes the whole list.
    const [running] = findRunningSql(closing, get())
    if (!running) return closeTabs(closing, set, get, nextTabId)
    void confirmOnce({
      title: 'Stop the running statement?',
      text: `A statement still runs in ${running.title}. It is stopped when the tab closes.`,
      confirm: 'Stop and Close',
      danger: true,
    }).then((yes) => {
      if (yes) closeTabs(closing, set, get, nextTabId)
    })
  }

  /** Tabs that the role hides stay: the user doesn't see them go. */
  const closeSeveral = (isMeant: (tab: WorkspaceTab) => boolean, nextTabId?: string) => {
    const { capabilities } = useRoleStore.getState()
    const closing = get().workspaceTabs.filter(
      (tab) => isClosable(tab) && isTabShown(tab, capabilities) && isMeant(tab),
    )
    if (closing.length === 0 || asksAboutUnsavedWork(closing)) return
    close(closing, nextTabId)
  }

  const findTab = (tabId: string) => get().workspaceTabs.find(({ id }) => id === tabId)

  return {
    closeWorkspaceTab: (tabId, { force } = {}) => {
      const tab = findTab(tabId)
      // Force skips the question about unsaved work and nothing else; a running statement is still
      // asked about.
      if (!tab || !isClosable(tab) || (!force && asksAboutUnsavedWork([tab]))) return
      if (tab.kind === 'wizard') releaseWizardSource(set, get)
      close([tab])
    },

    closeOtherWorkspaceTabs: (anchorTabId) => {
      const anchor = findTab(anchorTabId)
      if (!anchor) return
      // A hidden anchor stays open too, but isn't passed on as the tab to show next.
      const isVisible = isTabShown(anchor, useRoleStore.getState().capabilities)
      closeSeveral((tab) => tab !== anchor, isVisible ? anchorTabId : undefined)
    },

    closeWorkspaceTabsToRight: (anchorTabId) => {
      const { workspaceTabs } = get()
      const anchor = workspaceTabs.findIndex(({ id }) => id === anchorTabId)
      // With the anchor at index 1 of four tabs, those at 2 and 3 are meant. An unknown anchor has
      // index -1, and without the check every tab would count as being to its right.
      if (anchor >= 0) closeSeveral((tab) => workspaceTabs.indexOf(tab) > anchor)
    },

    closeAllWorkspaceTabs: () => closeSeveral(() => true),
  }
}
