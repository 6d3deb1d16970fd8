import { useInsightsStore } from '@/frontend/insights/insightsStore'
import { useRoleStore } from '@/frontend/roles/roleStore'
import type { GetWorkbench, SetWorkbench } from '@/frontend/state/workbench/actionGroup'
import { type SqlTab, showsSqlTab, withoutSqlTab } from '@/frontend/state/workbench/sql/sqlTab'
import { findSession, stopTableLoad } from '@/frontend/state/workbench/tableGrid/gridSessions'
import type { WorkbenchState } from '@/frontend/state/workbench/workbenchState'
import { useWorksheetStore } from '@/frontend/worksheets/worksheetStore'
import { closeWorkspaceTab, type TabsUpdate } from './tabList'
import { pickNextVisibleActiveTabId } from './tabMru'
import type { WorkspaceTab } from './workspaceTab'

export const findRunningSql = (tabs: WorkspaceTab[], state: Pick<WorkbenchState, 'sqlTabs'>): SqlTab[] => {
  const ids = tabs.flatMap((tab) => (tab.kind === 'sql' ? [tab.sqlTabId] : []))
  return state.sqlTabs.filter(({ id, running }) => running && ids.includes(id))
}

/** Removes the SQL texts of closed tabs. The last text always stays, but no longer counts as unsaved. */
const sqlTextsAfter = (closed: WorkspaceTab[], state: WorkbenchState) => {
  const ids = closed.flatMap((tab) => (tab.kind === 'sql' ? [tab.sqlTabId] : []))
  const { sqlTabs, activeSqlTabId } = ids.reduce(withoutSqlTab, state)
  return {
    sqlTabs: sqlTabs.map((tab) => (ids.includes(tab.id) ? { ...tab, dirty: false } : tab)),
    activeSqlTabId,
  }
}

/** Drops the SQL text that the wizard replaced, unless the text has a tab again. */
export const releaseWizardSource = (set: SetWorkbench, get: GetWorkbench): void => {
  const state = get()
  const sourceId = state.wizardSourceSqlTabId
  const isShown = state.workspaceTabs.some((tab) => sourceId !== null && showsSqlTab(tab, sourceId))
  set({ ...(sourceId && !isShown && withoutSqlTab(state, sourceId)), wizardSourceSqlTabId: null })
}

/** What other stores hold for a tab. */
const releaseElsewhere = async (tab: WorkspaceTab, get: GetWorkbench): Promise<void> => {
  if (tab.kind === 'insight') useInsightsStore.getState().removeSession(tab.insightTabId)
  if (tab.kind !== 'worksheet') return
  const { workbooks, closeWorkbook } = useWorksheetStore.getState()
  const isDraft = workbooks[tab.worksheetId]?.isDraft
  await closeWorkbook(tab.worksheetId)
  // The draft is gone only now.
  if (isDraft) await get().loadSavedWorksheets()
}

/** Closes the tabs with all they hold. Then `nextTabId` comes to the front, else the tab used last. */
export const closeTabs = (
  closing: WorkspaceTab[],
  set: SetWorkbench,
  get: GetWorkbench,
  nextTabId?: string,
): void => {
  const tables = closing.flatMap((tab) => (tab.kind === 'table' ? [tab.tableFullName] : []))
  if (tables.some((fullName) => findSession(get(), fullName)?.loading)) stopTableLoad(set, get)
  // Without its tab, a statement would run on out of reach.
  for (const { id } of findRunningSql(closing, get())) void get().cancelSqlInTab(id)

  const state = get()
  const { workspaceTabs, tabMru } = closing.reduce<TabsUpdate>(
    (tabs, { id }) => closeWorkspaceTab(tabs.workspaceTabs, tabs.activeTabId, tabs.tabMru, id),
    state,
  )
  const isFrontClosed = closing.some(({ id }) => id === state.activeTabId)
  const { capabilities } = useRoleStore.getState()
  const next =
    nextTabId ?? (isFrontClosed ? pickNextVisibleActiveTabId(workspaceTabs, tabMru, capabilities) : null)
  const isWorksheetClosed = closing.some(
    (tab) => tab.kind === 'worksheet' && tab.worksheetId === state.activeWorksheetId,
  )
  set({
    workspaceTabs,
    tabMru,
    activeTabId: next ?? state.activeTabId,
    ...sqlTextsAfter(closing, state),
    tableGridSessions: Object.fromEntries(
      Object.entries(state.tableGridSessions).filter(([fullName]) => !tables.includes(fullName)),
    ),
    tableForms: new Map([...state.tableForms].filter(([fullName]) => !tables.includes(fullName))),
    ...(isWorksheetClosed && { activeWorksheetId: null }),
  })
  for (const tab of closing) void releaseElsewhere(tab, get)
  if (next) get().activateWorkspaceTab(next)
}
