/*
 * Finds the tabs whose unsaved work would go with a change of connection, and gives the content of
 * such a tab as a value that can be compared with a later one. Most of it is read from the state
 * passed in, but worksheets and insights come from their own stores as they are at the time of the
 * call.
 */
import { useInsightsStore } from '@/frontend/insights/insightsStore'
import { findSqlTab } from '@/frontend/state/workbench/sql/sqlTab'
import { findTableForms } from '@/frontend/state/workbench/tableForms'
import { findSession } from '@/frontend/state/workbench/tableGrid/gridSessions'
import { holdsUnsavedWork } from '@/frontend/state/workbench/tabs/collectDirtyTabs'
import type { DirtyTabEntry } from '@/frontend/state/workbench/tabs/tabClosePrompt'
import type { WorkspaceTab } from '@/frontend/state/workbench/tabs/workspaceTab'
import { holdsUnsavedQuery } from '@/frontend/state/workbench/wizard/replaceWizardQuery'
import { isUntouchedQuery } from '@/frontend/state/workbench/wizard/wizardQuery'
import type { WorkbenchState } from '@/frontend/state/workbench/workbenchState'
import { useWorksheetStore } from '@/frontend/worksheets/worksheetStore'

const isLost = (tab: WorkspaceTab, state: WorkbenchState): tab is DirtyTabEntry => {
  // SQL texts outlive their connection.
  if (tab.kind === 'sql' || !holdsUnsavedWork(tab, state)) return false
  // A wizard tab must pass two more tests, so a query that is still untouched doesn't count as
  // lost. For the other kinds holdsUnsavedWork has settled it.
  return tab.kind !== 'wizard' || (holdsUnsavedQuery(state) && !isUntouchedQuery(state))
}

/** The tabs, pinned ones too, whose unsaved work goes when the workspace turns to another connection. */
export const collectWorkLostWithConnection = (state: WorkbenchState): DirtyTabEntry[] =>
  state.workspaceTabs.filter((tab): tab is DirtyTabEntry => isLost(tab, state))

/** The content of a tab. It is a different value after every edit. */
export const workIn = (tab: DirtyTabEntry, state: WorkbenchState): unknown => {
  switch (tab.kind) {
    case 'sql':
      return findSqlTab(state, tab.sqlTabId)?.sql
    case 'wizard':
      return state.wizardIr
    // An array built here would be a new value at each call, even without an edit. As text, equal
    // content compares equal.
    case 'table':
      return JSON.stringify([
        findSession(state, tab.tableFullName)?.unsaved,
        findTableForms(state, tab.tableFullName),
      ])
    case 'worksheet':
      return useWorksheetStore.getState().workbooks[tab.worksheetId]
    // The insight in front has its draft at the top of the store, the others have theirs parked
    // under their session key.
    case 'insight': {
      const { activeSessionKey, draft, sessions } = useInsightsStore.getState()
      return tab.insightTabId === activeSessionKey ? draft : sessions[tab.insightTabId]?.draft
    }
  }
}
