/*
 * Decides which object or tab is in front of the workbench. Selecting a table or routine records
 * the access in the library and opens or focuses its tab; clearing the selection returns to the
 * overview. After a role change, `reconcileForRole` looks for a visible tab to replace a hidden
 * one and leaves the hidden tab in the list. The active tab, its recent order, the view and the
 * selection have to change together, since the views read them side by side.
 */
import { useLibraryStore } from '@/frontend/library/libraryStore'
import { showPassingToast } from '@/frontend/shell/toasts'
import { getRoutineKey, getRoutineLabel } from '@/shared/data/schemaCatalog'
import { getLibraryTabTitle } from '@/shared/library/libraryCategoryMeta'
import { getFallbackActiveView, getFallbackLibraryCategory } from '@/shared/roles/roleFallbacks'
import { ROLE_PRESETS } from '@/shared/roles/rolePresets'
import { isViewAllowedForCapabilities, isWorkspaceTabVisible } from '@/shared/roles/roleVisibility'
import type { ActionGroup } from './actionGroup'
import { recordRoutineLibraryAccess } from './recordRoutineLibraryAccess'
import { recordTableLibraryAccess } from './recordTableLibraryAccess'
import { labelTabs } from './tabs/labelTabs'
import { openOrFocusWorkspaceTab } from './tabs/tabList'
import { pushMru } from './tabs/tabMru'
import { nextWorkspaceTabId, OVERVIEW_TAB_ID } from './tabs/workspaceTab'
import type { SelectionActions } from './workbenchActions'

export const createSelectionActions: ActionGroup<SelectionActions> = (set, get) => {
  const startView = () => (get().activeConnectionId ? 'explorer' : 'home')
  const overviewInFront = () => ({
    activeTabId: OVERVIEW_TAB_ID,
    tabMru: pushMru(get().tabMru, OVERVIEW_TAB_ID),
    selectedTable: null,
    selectedRoutine: null,
  })

  // Kept outside the state and replaced with each new message, so that the next role change can
  // close the last one. Until then it does nothing.
  let closeRoleMessage = () => {}

  return {
    selectTable: (table, openGrid = false, { pin = false } = {}) => {
      const { openTableGrid, activeConnectionId, workspaceTabs, tabMru } = get()
      // The grid action takes over completely here: the access is not recorded by this method, and
      // `pin` has no effect.
      if (openGrid) return void openTableGrid(table)
      recordTableLibraryAccess(activeConnectionId, table)
      // Selecting one kind of object clears the other, so a table and a routine are never both
      // selected by these two methods.
      set({
        ...openOrFocusWorkspaceTab(workspaceTabs, tabMru, {
          id: nextWorkspaceTabId('tbl'),
          kind: 'table',
          title: table.fullName,
          tableFullName: table.fullName,
          tableSubView: 'schema',
          isPreview: !pin,
        }),
        selectedTable: table,
        selectedRoutine: null,
        activeView: 'explorer',
      })
    },

    selectRoutine: (routine, { pin = false } = {}) => {
      const { activeConnectionId, workspaceTabs, tabMru } = get()
      recordRoutineLibraryAccess(activeConnectionId, routine)
      set({
        ...openOrFocusWorkspaceTab(workspaceTabs, tabMru, {
          id: nextWorkspaceTabId('rtn'),
          kind: 'routine',
          title: getRoutineLabel(routine),
          routineKey: getRoutineKey(routine),
          routineKind: routine.kind,
          isPreview: !pin,
        }),
        selectedRoutine: routine,
        selectedTable: null,
        activeView: 'explorer',
      })
    },

    clearSelection: () => set({ ...overviewInFront(), activeView: startView() }),

    reconcileForRole: (role, capabilities) => {
      closeRoleMessage()
      // Must come before the state is read below. The tab list taken there is filtered and may be
      // written back at the end, which would otherwise restore the old flags.
      set({ workspaceTabs: labelTabs(get().workspaceTabs, () => true, { isRevealed: false }) })
      const { activeView, activeTabId, workspaceTabs, tabMru, selectedRoutine, aiDrawerOpen } = get()
      if (aiDrawerOpen && !capabilities.showAiAssistant) set({ aiDrawerOpen: false })
      // The local `selectedRoutine` keeps its earlier value, so the view check below still sees
      // that a routine was in front and can send the user to the overview.
      if (!capabilities.showProgrammability) set({ selectedRoutine: null })
      // No tab is in front in the home view, but the resets above have already been made for the
      // return to the explorer.
      if (activeView === 'home') return

      const visibleTabs = workspaceTabs.filter((tab) => isWorkspaceTabVisible(tab, capabilities))
      // An active id that has no tab in the list does not count as hidden.
      const isTabHidden =
        workspaceTabs.some(({ id }) => id === activeTabId) &&
        !visibleTabs.some(({ id }) => id === activeTabId)
      const isViewHidden = !isViewAllowedForCapabilities(activeView, selectedRoutine !== null, capabilities)

      if (isTabHidden || isViewHidden) {
        // Takes the first id in recent order that the role may see. With `Orders` visited before a
        // hidden `Report`, that is `Orders`.
        const next = tabMru.find((id) => id !== activeTabId && visibleTabs.some((tab) => tab.id === id))
        if (next) get().activateWorkspaceTab(next)
        // The tab of a table that has left the database closes instead of coming to the front.
        if (get().activeTabId === activeTabId)
          set({ ...overviewInFront(), activeView: getFallbackActiveView(activeView, role, capabilities) })
        const { label } = ROLE_PRESETS[role]
        closeRoleMessage = showPassingToast(
          `Switched to ${label} — open tabs stay saved until you switch back.`,
        )
        return
      }

      const { activeCategory, setActiveCategory } = useLibraryStore.getState()
      const category = getFallbackLibraryCategory(activeCategory, capabilities)
      // Setting the same category again would only rewrite the tabs for nothing. If `insights` is
      // hidden, the fallback may be `tables`, and the library tab is then retitled to match.
      if (category === activeCategory) return
      setActiveCategory(category)
      const title = getLibraryTabTitle(category)
      set({
        workspaceTabs: workspaceTabs.map((tab) =>
          tab.kind === 'library' ? { ...tab, title, libraryCategory: category } : tab,
        ),
      })
    },
  }
}
