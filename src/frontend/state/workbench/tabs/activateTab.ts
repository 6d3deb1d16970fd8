/*
 * Brings a workspace tab to the front by its id and sets the selection and view that go with its
 * kind. The returned function finds the tab and hands it to the branch for its kind, which records
 * the access in the library where there is something to record and then updates the workbench
 * store. Insights, worksheets and the library keep state in stores of their own, so their branches
 * bring those into line as well.
 */
import { useInsightsStore } from '@/frontend/insights/insightsStore'
import { useLibraryStore } from '@/frontend/library/libraryStore'
import { useRoleStore } from '@/frontend/roles/roleStore'
import { reportFailure } from '@/frontend/shell/toasts'
import type { GetWorkbench, SetWorkbench } from '@/frontend/state/workbench/actionGroup'
import { findRoutine } from '@/frontend/state/workbench/connections/findInCatalog'
import { recordRoutineLibraryAccess } from '@/frontend/state/workbench/recordRoutineLibraryAccess'
import { recordTableLibraryAccess } from '@/frontend/state/workbench/recordTableLibraryAccess'
import { findSqlTab, savedQueryIdFor } from '@/frontend/state/workbench/sql/sqlTab'
import { findSession, findTableOfTab, showSession } from '@/frontend/state/workbench/tableGrid/gridSessions'
import type { WorkbenchState } from '@/frontend/state/workbench/workbenchState'
import { useWorksheetStore } from '@/frontend/worksheets/worksheetStore'
import { getLibraryTabTitle } from '@/shared/library/libraryCategoryMeta'
import { getFallbackLibraryCategory } from '@/shared/roles/roleFallbacks'
import { pushMru } from './tabMru'
import type {
  InsightTab,
  LibraryTab,
  RoutineTab,
  SqlWorkspaceTab,
  TableTab,
  WorksheetTab,
  WorkspaceTab,
} from './workspaceTab'

/** Brings a tab to the front, with what it stands for. */
export const createActivateTab = (set: SetWorkbench, get: GetWorkbench) => {
  // The active tab, the order of recent use and the view change in one update, so no reader sees
  // the new tab with the old view.
  const bringToFront = (tab: WorkspaceTab, shown: Partial<WorkbenchState>) =>
    set(({ tabMru }) => ({ activeTabId: tab.id, tabMru: pushMru(tabMru, tab.id), ...shown }))

  // Without an id there is no library item to record, as with a query that was never saved.
  const recordAccess = (category: 'savedQueries' | 'insights' | 'worksheets', id?: string | null) => {
    if (id) useLibraryStore.getState().recordItemAccess(get().activeConnectionId, category, id)
  }

  const showTable = (tab: TableTab) => {
    const table = findTableOfTab(get(), tab.tableFullName)
    if (!table) {
      // It has left the database.
      if (!tab.isPinned) return get().closeWorkspaceTab(tab.id)
      // A pinned tab stays and comes forward with nothing selected. An unpinned one is closed
      // without force, so unsaved work in it is still asked about.
      return bringToFront(tab, { selectedTable: null, selectedRoutine: null, activeView: 'explorer' })
    }
    recordTableLibraryAccess(get().activeConnectionId, table)
    const session = findSession(get(), tab.tableFullName)
    if (tab.tableSubView === 'schema') {
      // The schema needs just the table, so no rows are read for it. For the rows, a load under
      // way is enough to show the session; with neither rows nor a load, openTableGrid takes over
      // and bringToFront isn't called here.
      bringToFront(tab, { selectedTable: table, selectedRoutine: null, activeView: 'explorer' })
    } else if (session?.result || session?.loading) bringToFront(tab, showSession(session))
    else void get().openTableGrid(table)
  }

  const showRoutine = (tab: RoutineTab) => {
    const { catalog, activeConnectionId } = get()
    const routine = catalog && findRoutine(catalog, tab.routineKind, tab.routineKey)
    if (routine) recordRoutineLibraryAccess(activeConnectionId, routine)
    // Unlike a table's tab, a routine's tab stays open when its routine isn't found or no catalog
    // is loaded; it comes forward with no routine selected.
    bringToFront(tab, { selectedRoutine: routine ?? null, selectedTable: null, activeView: 'explorer' })
  }

  const showSql = (tab: SqlWorkspaceTab) => {
    const sqlTab = findSqlTab(get(), tab.sqlTabId)
    recordAccess('savedQueries', sqlTab && savedQueryIdFor(sqlTab, get().activeConnectionId))
    bringToFront(tab, { activeSqlTabId: tab.sqlTabId, activeView: 'sql' })
  }

  const showInsight = (tab: InsightTab) => {
    useInsightsStore.getState().activateSession(tab.insightTabId)
    // Read again after activateSession, because a state object fetched before it wouldn't show the
    // insight that is now active. If none is active, a saved insight with the tab's own id is
    // recorded.
    const { activeInsightId, savedInsights } = useInsightsStore.getState()
    recordAccess('insights', activeInsightId ?? savedInsights.find(({ id }) => id === tab.insightTabId)?.id)
    bringToFront(tab, { activeView: 'insights' })
  }

  const showWorksheet = (tab: WorksheetTab) => {
    const { worksheetId, isDraft } = tab
    recordAccess('worksheets', worksheetId)
    // The tab comes forward before its workbook is there, so the user doesn't wait on the old
    // view. A workbook already in the store isn't loaded again.
    bringToFront(tab, { activeWorksheetId: worksheetId, activeView: 'worksheet' })
    const { workbooks, loadWorkbookById } = useWorksheetStore.getState()
    if (workbooks[worksheetId]) return
    // The load isn't awaited and its promise reaches no caller, so a failure has to be reported
    // here.
    loadWorkbookById(worksheetId, isDraft).catch((error: unknown) =>
      reportFailure(error, 'Failed to open worksheet'),
    )
  }

  const showLibrary = (tab: LibraryTab) => {
    // The role may not offer the tab's category, in which case another one is shown in its place.
    const category = getFallbackLibraryCategory(tab.libraryCategory, useRoleStore.getState().capabilities)
    useLibraryStore.getState().setActiveCategory(category, { clearSelection: false })
    bringToFront(tab, { activeView: 'library' })
    // The tab takes over the category really shown, so that its title agrees with the view and the
    // next activation starts from there.
    if (category !== tab.libraryCategory) {
      const shown = { ...tab, libraryCategory: category, title: getLibraryTabTitle(category) }
      set(({ workspaceTabs }) => ({
        workspaceTabs: workspaceTabs.map((other) => (other.id === tab.id ? shown : other)),
      }))
    }
  }

  return (tabId: string) => {
    // An unknown id gives undefined, which matches no case, so the call does nothing.
    const tab = get().workspaceTabs.find(({ id }) => id === tabId)
    switch (tab?.kind) {
      case 'overview':
        return bringToFront(tab, { selectedTable: null, selectedRoutine: null, activeView: 'explorer' })
      case 'table':
        return showTable(tab)
      case 'routine':
        return showRoutine(tab)
      case 'sql':
        return showSql(tab)
      case 'wizard':
        // The wizard's saved query is held in the workbench state, not on the tab.
        recordAccess('savedQueries', get().wizardSavedQueryId)
        return bringToFront(tab, { activeView: 'wizard' })
      case 'insight':
        return showInsight(tab)
      case 'worksheet':
        return showWorksheet(tab)
      case 'library':
        return showLibrary(tab)
      case 'federation':
        return bringToFront(tab, { activeView: 'federation' })
    }
  }
}
