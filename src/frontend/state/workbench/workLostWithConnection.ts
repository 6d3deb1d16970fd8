import { useInsightsStore } from '@/frontend/insights/insightsStore'
import { useWorksheetStore } from '@/frontend/worksheets/worksheetStore'
import { buildDefaultSalesWizardIr } from '@/shared/designer/buildDefaultSalesWizardIr'
import { holdsUnsavedWork } from './collectDirtyTabs'
import { findSession } from './gridSessions'
import type { DirtyTabEntry } from './prompts'
import type { WorkbenchState } from './workbenchState'
import type { WorkspaceTab } from './workspaceTab'

/** The sample's ready-made canvas counts as changed from the start, and comes back with its connection. */
const isReadyMadeCanvas = ({ catalog, wizardIr }: WorkbenchState) =>
  catalog !== null && JSON.stringify(wizardIr) === JSON.stringify(buildDefaultSalesWizardIr(catalog))

const isLost = (tab: WorkspaceTab, state: WorkbenchState): tab is DirtyTabEntry => {
  // SQL texts outlive their connection.
  if (tab.kind === 'sql' || !holdsUnsavedWork(tab, state)) return false
  return tab.kind !== 'wizard' || !isReadyMadeCanvas(state)
}

/** The tabs, pinned ones too, whose unsaved work goes when the workspace turns to another connection. */
export const collectWorkLostWithConnection = (state: WorkbenchState): DirtyTabEntry[] =>
  state.workspaceTabs.filter((tab): tab is DirtyTabEntry => isLost(tab, state))

/** What a tab holds: another value as soon as the user works on. */
export const workIn = (tab: DirtyTabEntry, state: WorkbenchState): unknown => {
  switch (tab.kind) {
    case 'sql':
      return state.sqlTabs.find(({ id }) => id === tab.sqlTabId)?.sql
    case 'wizard':
      return state.wizardIr
    case 'table':
      return findSession(state, tab.tableFullName)?.unsaved
    case 'worksheet':
      return useWorksheetStore.getState().workbooks[tab.worksheetId]
    case 'insight': {
      const { activeSessionKey, draft, sessions } = useInsightsStore.getState()
      return tab.insightTabId === activeSessionKey ? draft : sessions[tab.insightTabId]?.draft
    }
  }
}
