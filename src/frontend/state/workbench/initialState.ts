import { DEFAULT_WIZARD_IR } from '@/shared/designer/defaultWizardIr'
import { DEFAULT_ROW_LIMIT } from '@/shared/sql/rowLimits/rowLimit'
import { detectInitialRendererPlatform } from './detectInitialRendererPlatform'
import { loadWorkbenchPanesState } from './panes/panes'
import { INITIAL_SQL_TAB } from './sql/sqlTab'
import { createInitialWorkspaceTabs, OVERVIEW_TAB_ID } from './tabs/overviewTab'
import type { WorkbenchState } from './workbenchState'

export const INITIAL_STATE: WorkbenchState = {
  activeView: 'home',
  platform: detectInitialRendererPlatform(),
  ...loadWorkbenchPanesState(),
  presentMode: false,
  presentModeSnapshot: null,
  pendingAiPrompt: null,

  connections: [],
  connectionsLoading: false,
  activeConnectionId: null,
  connectionMode: 'disconnected',
  connectingId: null,
  catalog: null,
  catalogLoading: false,
  connectionEpoch: 0,

  selectedTable: null,
  selectedRoutine: null,

  workspaceTabs: createInitialWorkspaceTabs(),
  activeTabId: OVERVIEW_TAB_ID,
  tabMru: [OVERVIEW_TAB_ID],
  pendingTabClosePrompt: null,

  tableGridSessions: {},
  gridTable: null,
  gridResult: null,
  gridLimit: DEFAULT_ROW_LIMIT,
  gridPage: 1,
  gridSort: [],
  gridFilter: '',
  gridLoading: false,
  gridError: null,
  activeGridPreviewQueryId: null,
  activeGridPreviewConnectionId: null,
  gridPreviewRequestSeq: 0,

  sqlTabs: [INITIAL_SQL_TAB],
  activeSqlTabId: INITIAL_SQL_TAB.id,
  destructivePrompt: null,
  parameterPrompt: null,
  recentSqlParameterValues: {},
  recentQueriesVersion: 0,

  wizardTitle: 'New_Query',
  wizardIr: DEFAULT_WIZARD_IR,
  wizardSql: '',
  wizardSqlWritten: Promise.resolve(),
  wizardQueryNumber: 0,
  wizardSavedQueryId: null,
  wizardSourceSqlTabId: null,
  wizardConnectionId: null,
  wizardDirty: false,
  wizardInlineResult: null,
  wizardRunning: false,
  wizardInlineResultsMaximized: false,

  savedQueries: [],
  savedWorksheets: [],
  activeWorksheetId: null,

  connectModalOpen: false,
  connectInitialType: null,
  editingConnection: null,
  connectSignInMode: false,
  saveProjectModalOpen: false,
  openProjectModalOpen: false,
  openProjectInitialFilePath: null,
  sampleLibraryOpen: false,
  samplePacksCache: [],
  exportModal: { open: false, columns: [], rows: [], totalRowCount: 0 },
  themePopoverOpen: false,
  themePopoverInitialTab: 'palette',
  themePopoverBackgroundTab: null,
  commandPaletteOpen: false,
  aboutModalOpen: false,
  aboutModalInitialTab: 'overview',
}
