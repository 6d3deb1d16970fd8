/*
 * Builds the store actions that open, label, pin, move, cycle and copy workspace tabs. Two local
 * helpers carry the strip changes: `open` yields the strip, the tab in front and the usage order
 * for a single `set`, while `change` writes the strip alone. Cycling and copying end in other
 * actions of the same store, fetched through `get()` when they are needed.
 */
import { useFederationStore } from '@/frontend/federation/federationStore'
import { useLibraryStore } from '@/frontend/library/libraryStore'
import { useRoleStore } from '@/frontend/roles/roleStore'
import type { ActionGroup } from '@/frontend/state/workbench/actionGroup'
import { findSqlTab } from '@/frontend/state/workbench/sql/sqlTab'
import { showsTable } from '@/frontend/state/workbench/tableGrid/gridSessions'
import type { TabActions } from '@/frontend/state/workbench/workbenchActions'
import { getLibraryTabTitle } from '@/shared/library/libraryCategoryMeta'
import { withoutSqlSuffix } from '@/shared/queries/withoutSqlSuffix'
import { getFallbackLibraryCategory } from '@/shared/roles/roleFallbacks'
import { createActivateTab } from './activateTab'
import { createCloseActions } from './closeActions'
import { createClosePromptActions } from './closePromptActions'
import { labelTabs } from './labelTabs'
import { isTabShown } from './revealTabs'
import { openOrFocusWorkspaceTab, reorderWorkspaceTabs, togglePinWorkspaceTab } from './tabList'
import { FEDERATION_TAB_ID, LIBRARY_TAB_ID, nextWorkspaceTabId, type WorkspaceTab } from './workspaceTab'

export const createTabActions: ActionGroup<TabActions> = (set, get) => {
  // Callers spread the result into the same `set` as `activeView`, so no subscriber sees the new
  // tab in front with the old view.
  const open = (tab: WorkspaceTab) => openOrFocusWorkspaceTab(get().workspaceTabs, get().tabMru, tab)

  /** Skips `set` when nothing changes, so that no subscriber runs. */
  const change = (changeTabs: (tabs: WorkspaceTab[]) => WorkspaceTab[]) => {
    const workspaceTabs = changeTabs(get().workspaceTabs)
    // Compared by reference: togglePinWorkspaceTab and reorderWorkspaceTabs hand back the very
    // array they got when they refuse a change.
    if (workspaceTabs !== get().workspaceTabs) set({ workspaceTabs })
  }

  return {
    ...createCloseActions(set, get),
    ...createClosePromptActions(set, get),
    activateWorkspaceTab: createActivateTab(set, get),

    openLibraryTab: (requested, { initialSearch } = {}) => {
      // Settled first, because the library store, the title and the tab must agree on one
      // category, which may differ from the requested one.
      const category = getFallbackLibraryCategory(requested, useRoleStore.getState().capabilities)
      useLibraryStore.getState().setActiveCategory(category, { initialSearch })
      const title = getLibraryTabTitle(category)
      set({
        ...open({ id: LIBRARY_TAB_ID, kind: 'library', title, libraryCategory: category }),
        activeView: 'library',
      })
    },

    openFederationSandbox: (preselectedConnectionId) => {
      // Without an id, the federation store keeps what it has.
      if (preselectedConnectionId) useFederationStore.setState({ preselectedConnectionId })
      set({
        ...open({ id: FEDERATION_TAB_ID, kind: 'federation', title: 'Cross-Source Sandbox' }),
        activeView: 'federation',
      })
    },

    // A session that already has a tab keeps that tab's id and unsaved mark, so the new id and
    // `dirty` count only when a tab is added.
    openInsightWorkspaceTab: ({ sessionKey, title, visualHint, dirty }) =>
      set({
        ...open({
          id: nextWorkspaceTabId('ins'),
          kind: 'insight',
          title,
          insightTabId: sessionKey,
          visualHint,
          dirty,
        }),
        activeView: 'insights',
      }),

    syncInsightWorkspaceTab: (sessionKey, patch) =>
      change((tabs) =>
        labelTabs(tabs, (tab) => tab.kind === 'insight' && tab.insightTabId === sessionKey, patch),
      ),

    setTableTabDirty: (tableFullName, dirty) =>
      change((tabs) => labelTabs(tabs, (tab) => showsTable(tab, tableFullName), { dirty })),

    promoteWorkspaceTab: (tabId) =>
      change((tabs) => labelTabs(tabs, ({ id }) => id === tabId, { isPreview: false })),

    togglePinWorkspaceTab: (tabId) => change((tabs) => togglePinWorkspaceTab(tabs, tabId)),

    reorderWorkspaceTabs: (movedTabId, targetTabId) =>
      change((tabs) => reorderWorkspaceTabs(tabs, movedTabId, targetTabId)),

    cycleWorkspaceTab: (direction) => {
      const { capabilities } = useRoleStore.getState()
      const ring = get().workspaceTabs.filter((tab) => isTabShown(tab, capabilities))
      if (ring.length < 2) return
      // An active tab that the role hides isn't in the ring; its -1 is treated as position 0.
      const position = Math.max(
        0,
        ring.findIndex(({ id }) => id === get().activeTabId),
      )
      // With three tabs, a step back from 0 gives -1, which `at` reads as the last one, and a step
      // on from 2 gives 3 % 3 = 0.
      const next = ring.at((position + direction) % ring.length)
      if (next) get().activateWorkspaceTab(next.id)
    },

    duplicateWorkspaceSqlTab: (tabId) => {
      const tab = get().workspaceTabs.find(({ id }) => id === tabId)
      // False or undefined for a missing tab, another kind or a lost SQL text, and then nothing is
      // copied.
      const source = tab?.kind === 'sql' && findSqlTab(get(), tab.sqlTabId)
      if (!source) return
      const { title, sql, connectionId, leftBehind, dirty, cleanSql } = source
      get().createSqlTab(`${withoutSqlSuffix(title)}_copy`, sql, {
        connectionId,
        leftBehind,
        dirty,
        cleanSql,
      })
    },
  }
}
