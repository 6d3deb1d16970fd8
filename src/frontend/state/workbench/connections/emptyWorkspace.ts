import { OVERVIEW_TAB_ID } from '@/frontend/state/workbench/tabs/overviewTab'
import type { WorkbenchState } from '@/frontend/state/workbench/workbenchState'

/** What belongs to one connection. The wizard's canvas outlives it. */
export const EMPTY_WORKSPACE = {
  catalogLoading: false,
  selectedTable: null,
  selectedRoutine: null,
  activeTabId: OVERVIEW_TAB_ID,
  tabMru: [OVERVIEW_TAB_ID],
  pendingTabClosePrompt: null,
  tableGridSessions: {},
  gridTable: null,
  gridResult: null,
  gridFilter: '',
  gridLoading: false,
  gridError: null,
  destructivePrompt: null,
  parameterPrompt: null,
  savedQueries: [],
  savedWorksheets: [],
  worksheetDrafts: [],
  activeWorksheetId: null,
  wizardSavedQueryId: null,
  wizardSourceSqlTabId: null,
  wizardConnectionId: null,
  wizardDirty: false,
  wizardUntouched: null,
  wizardInlineResult: null,
  wizardRunning: false,
} satisfies Partial<WorkbenchState>
