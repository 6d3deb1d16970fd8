import { useInsightsStore } from '@/frontend/insights/insightsStore'
import { useLibraryStore } from '@/frontend/library/libraryStore'
import { getRoutineKey } from '@/shared/data/schemaCatalog'
import type { WorkbenchView } from '@/shared/roles/workspaceParts'
import type { GetWorkbench, SetWorkbench, WorkbenchStore } from './actionGroup'
import { shownSqlTab, workspaceTabFor } from './sql/sqlTab'
import { openOrFocusWorkspaceTab } from './tabs/tabList'
import { OVERVIEW_TAB_ID, type WorkspaceTab } from './tabs/workspaceTab'
import { showWizardTab } from './wizard/wizardQuery'
import type { TabState } from './workbenchState'

/** The tab of this kind that was used last. */
const findRecentTab = ({ workspaceTabs, tabMru }: TabState, kind: WorkspaceTab['kind']) => {
  const tabs = workspaceTabs.filter((tab) => tab.kind === kind)
  const recentId = tabMru.find((id) => tabs.some((tab) => tab.id === id))
  return tabs.find((tab) => tab.id === recentId) ?? tabs[0]
}

/** A SQL text whose tab was closed, or lost with its connection, gets a tab again. */
const showSqlText = (set: SetWorkbench, get: GetWorkbench) => {
  const { workspaceTabs, tabMru } = get()
  const sqlTab = shownSqlTab(get())
  set({
    ...openOrFocusWorkspaceTab(workspaceTabs, tabMru, workspaceTabFor(sqlTab)),
    activeSqlTabId: sqlTab.id,
    activeView: 'sql',
  })
}

/** The insight being worked on, in its tab. */
export const showInsightDraft = (get: GetWorkbench) => {
  const { activeSessionKey, draft, dirty, bindCurrentToSession } = useInsightsStore.getState()
  const sessionKey = activeSessionKey ?? draft?.id ?? `ins-${Date.now()}`
  if (!activeSessionKey) bindCurrentToSession(sessionKey)
  get().openInsightWorkspaceTab({
    sessionKey,
    title: draft?.name ?? 'Untitled Insight',
    visualHint: draft?.visualType ?? 'bar',
    dirty,
  })
}

/** The selected object in its tab. Where that is closed, the overview. */
const showExplorer = ({
  selectedTable,
  selectedRoutine,
  workspaceTabs,
  activateWorkspaceTab,
}: WorkbenchStore) => {
  const tab = workspaceTabs.find((tab) =>
    tab.kind === 'routine'
      ? tab.routineKind === selectedRoutine?.kind && tab.routineKey === getRoutineKey(selectedRoutine)
      : tab.kind === 'table' && tab.tableFullName === selectedTable?.fullName,
  )
  activateWorkspaceTab(tab?.id ?? OVERVIEW_TAB_ID)
}

/** Goes to a view by way of its tab, which is opened where there is none. */
export const showView = (view: WorkbenchView, set: SetWorkbench, get: GetWorkbench): void => {
  const state = get()
  const showRecentTab = (kind: WorkspaceTab['kind'], openOne: () => void) => {
    const recent = findRecentTab(state, kind)
    if (recent) state.activateWorkspaceTab(recent.id)
    else openOne()
  }
  const ways: Partial<Record<WorkbenchView, () => void>> = {
    sql: () => showRecentTab('sql', () => showSqlText(set, get)),
    wizard: () => set({ ...showWizardTab(get), activeView: 'wizard' }),
    insights: () => showRecentTab('insight', () => showInsightDraft(get)),
    worksheet: () => showRecentTab('worksheet', () => state.openBlankWorksheet()),
    library: () => state.openLibraryTab(useLibraryStore.getState().activeCategory),
    federation: () => state.openFederationSandbox(),
    explorer: () => showExplorer(state),
  }
  const hasWorkspace = state.catalog !== null || state.activeConnectionId !== null
  // SQL texts and the sandbox have tabs without a connection, and none of them may stand over another view.
  const hasTabs = state.workspaceTabs.length > 1
  const way = hasWorkspace || hasTabs ? ways[view] : undefined
  if (way) way()
  else set({ activeView: view })
}
