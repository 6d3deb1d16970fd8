/*
 * Builds the state with which the workbench store begins: disconnected, on the home view, with one
 * SQL tab. It is put together once, when the module loads, so the platform and the stored pane
 * settings are read at that moment. Keys written after a spread override the same keys from it, so
 * the order of the entries matters.
 */
import { DEFAULT_ROW_LIMIT } from '@/shared/sql/rowLimits/rowLimit'
import { EMPTY_WORKSPACE } from './connections/emptyWorkspace'
import { CONNECT_MODAL_CLOSED } from './dialogActions'
import { loadWorkbenchPanesState } from './panes/panes'
import { INITIAL_SQL_TAB } from './sql/sqlTab'
import { createInitialWorkspaceTabs } from './tabs/workspaceTab'
import type { WorkbenchState } from './workbenchState'

/** Guessed from the browser until the back end tells the platform. */
const detectInitialRendererPlatform = (
  { platform, userAgent }: Partial<Pick<Navigator, 'platform' | 'userAgent'>> = globalThis.navigator ?? {},
): string => {
  // A platform of 'MacIntel' becomes text containing 'mac' and gives 'darwin'; 'Win32' gives
  // 'win32'. Without a navigator only a blank is left, which ends in the 'darwin' default.
  const told = `${platform ?? ''} ${userAgent ?? ''}`.toLowerCase()
  if (told.includes('win')) return 'win32'
  if (told.includes('mac')) return 'darwin'
  return told.includes('linux') ? 'linux' : 'darwin'
}

/**
 * activeSqlTabId has to name a tab in sqlTabs, so both come from INITIAL_SQL_TAB.
 */
export const INITIAL_STATE: WorkbenchState = {
  ...EMPTY_WORKSPACE,

  activeView: 'home',
  platform: detectInitialRendererPlatform(),
  secretEncryptionAvailable: true,
  ...loadWorkbenchPanesState(),
  presentMode: false,
  presentModeSnapshot: null,
  pendingAiPrompt: null,

  connections: [],
  activeConnectionId: null,
  connectionMode: 'disconnected',
  connectingId: null,
  sessions: [],
  catalog: null,
  connectionEpoch: 0,

  workspaceTabs: createInitialWorkspaceTabs(),

  gridLimit: DEFAULT_ROW_LIMIT,
  gridPage: 1,
  gridSort: [],
  activeGridPreviewQueryId: null,
  activeGridPreviewConnectionId: null,
  gridPreviewRequestSeq: 0,

  sqlTabs: [INITIAL_SQL_TAB],
  activeSqlTabId: INITIAL_SQL_TAB.id,
  recentSqlParameterValues: {},
  recentQueriesVersion: 0,

  wizardSqlWritten: Promise.resolve(),
  wizardQueryNumber: 0,
  wizardInlineResultsMaximized: false,

  ...CONNECT_MODAL_CLOSED,
  saveProjectModalOpen: false,
  openProjectModalOpen: false,
  openProjectInitialFilePath: null,
  sampleLibraryOpen: false,
  samplePacksCache: [],
  exportModal: { open: false, connectionId: '', columns: [], rows: [], totalRowCount: 0 },
  themePopoverOpen: false,
  themePopoverInitialTab: 'palette',
  themePopoverBackgroundTab: null,
  commandPaletteOpen: false,
  aboutModalOpen: false,
  aboutModalInitialTab: 'overview',
}
