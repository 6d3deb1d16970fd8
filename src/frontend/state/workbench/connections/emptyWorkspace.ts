import { OVERVIEW_TAB_ID } from '@/frontend/state/workbench/tabs/workspaceTab'
import type { WorkbenchState } from '@/frontend/state/workbench/workbenchState'
import { DEFAULT_WIZARD_IR } from '@/shared/designer/defaultWizardIr'

/** What belongs to one connection. */
export const EMPTY_WORKSPACE = {
  catalogLoading: false,
  selectedTable: null,
  selectedRoutine: null,
  activeTabId: OVERVIEW_TAB_ID,
  tabMru: [OVERVIEW_TAB_ID],
  pendingTabClosePrompt: null,
  tableGridSessions: {},
  tableForms: new Map(),
  gridTable: null,
  gridResult: null,
  gridFilter: '',
  gridLoading: false,
  gridError: null,
  destructivePrompt: null,
  parameterPrompt: null,
  sessionVariables: [],
  savedQueries: [],
  savedWorksheets: [],
  worksheetDrafts: [],
  activeWorksheetId: null,
  wizardTitle: 'New_Query',
  wizardIr: DEFAULT_WIZARD_IR,
  wizardSql: '',
  wizardSavedQueryId: null,
  wizardSourceSqlTabId: null,
  wizardConnectionId: null,
  wizardDirty: false,
  wizardUntouched: null,
  wizardInlineResult: null,
  wizardRunning: false,
} satisfies Partial<WorkbenchState>
