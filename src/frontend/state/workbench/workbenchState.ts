import type { ConnectionProfile } from '@/shared/connections/connectionProfile'
import type { SessionState } from '@/shared/connections/sessionState'
import type { RowValues } from '@/shared/data/cellValue'
import type { DataSourceType } from '@/shared/data/dataSourceType'
import type { QueryResult } from '@/shared/data/queryResult'
import type { CatalogRoutine, CatalogTable, SchemaCatalog } from '@/shared/data/schemaCatalog'
import type { TableSortSpec } from '@/shared/data/tableSort'
import type { QueryGraphIr } from '@/shared/designer/queryGraphIr'
import type { ExportColumn, ResultsExportRequest } from '@/shared/exports/resultsExport'
import type { FederationConnectionId } from '@/shared/federation/federationConnectionId'
import type { SavedQuery } from '@/shared/queries/savedQuery'
import type { WorkbenchView } from '@/shared/roles/workspaceParts'
import type { SamplePackSummary } from '@/shared/samples/samplePackSummary'
import type { SqlParameterBinding } from '@/shared/sql/parameters/sqlParameter'
import type { WorksheetSummary } from '@/shared/worksheets/worksheetSummary'
import type { WorkbenchPanes } from './panes/panes'
import type { DestructivePrompt, ParameterPrompt } from './sql/runPrompts'
import type { SqlTab } from './sql/sqlTab'
import type { TableForms } from './tableForms'
import type { TableGridSession } from './tableGrid/tableGridSession'
import type { PendingTabClosePrompt } from './tabs/tabClosePrompt'
import type { WorkspaceTab } from './tabs/workspaceTab'

/** `needs_auth` and `missing_file`: opened from a project, without a live connection behind it. */
export type ConnectionMode = 'disconnected' | 'connected' | 'needs_auth' | 'missing_file'

interface FrameState {
  activeView: WorkbenchView
  /** As Node names it: "darwin", "win32", "linux". */
  platform: string
  /** False where no keychain keeps passwords beyond the program's end. */
  secretEncryptionAvailable: boolean
  sidebarCollapsed: boolean
  presentMode: boolean
  /** The panes as they were before it. */
  presentModeSnapshot: WorkbenchPanes | null
  aiDrawerOpen: boolean
  /** Another view's question for the assistant, taken by its drawer once it is open. */
  pendingAiPrompt: string | null
}

interface ConnectionState {
  /** The most recently connected first. */
  connections: ConnectionProfile[]
  activeConnectionId: string | null
  connectionMode: ConnectionMode
  connectingId: string | null
  /** Of the open connections, as of the last run. */
  sessions: SessionState[]
  catalog: SchemaCatalog | null
  catalogLoading: boolean
  /** Raised by every change of connection. A reply asked for under an earlier number is dropped. */
  connectionEpoch: number
}

interface SelectionState {
  /** At most one of the two. */
  selectedTable: CatalogTable | null
  selectedRoutine: CatalogRoutine | null
}

export interface TabState {
  /** The pinned overview first, then the other pinned tabs. */
  workspaceTabs: WorkspaceTab[]
  activeTabId: string
  /** The most recently used first. */
  tabMru: string[]
  pendingTabClosePrompt: PendingTabClosePrompt | null
}

interface TableGridState {
  /** By the table's full name. */
  tableGridSessions: Record<string, TableGridSession>
  /** By the table's full name. */
  tableForms: ReadonlyMap<string, TableForms>
  gridTable: CatalogTable | null
  gridResult: QueryResult | null
  gridLimit: number
  gridPage: number
  gridSort: TableSortSpec[]
  gridFilter: string
  gridLoading: boolean
  gridError: string | null
  activeGridPreviewQueryId: string | null
  activeGridPreviewConnectionId: string | null
  gridPreviewRequestSeq: number
}

interface SqlState {
  /** Never empty. */
  sqlTabs: SqlTab[]
  activeSqlTabId: string
  destructivePrompt: DestructivePrompt | null
  parameterPrompt: ParameterPrompt | null
  /** By connection id and parameter key. */
  recentSqlParameterValues: Record<string, SqlParameterBinding>
  /** Set by earlier texts in the user's session, so that nobody is asked for them. */
  sessionVariables: string[]
  /** Raised by each run without an error: the lists of recent queries read themselves again. */
  recentQueriesVersion: number
}

interface WizardState {
  wizardTitle: string
  wizardIr: QueryGraphIr
  wizardSql: string
  /** Done when `wizardSql` is the SQL of `wizardIr`. */
  wizardSqlWritten: Promise<void>
  /** Raised when another query takes the wizard. */
  wizardQueryNumber: number
  wizardSavedQueryId: string | null
  /** The SQL tab whose place the wizard took. */
  wizardSourceSqlTabId: string | null
  /** The sandbox that the query runs in; null: the active connection. */
  wizardConnectionId: FederationConnectionId | null
  wizardDirty: boolean
  /** The query as last saved or opened, while it has unsaved changes. */
  wizardUntouched: Pick<WizardState, 'wizardTitle' | 'wizardIr'> | null
  /** Its `sql` has the values that the parameters of `writtenSql` were given. */
  wizardInlineResult: (QueryResult & { writtenSql: string }) | null
  wizardRunning: boolean
  wizardInlineResultsMaximized: boolean
}

interface SavedItemState {
  savedQueries: SavedQuery[]
  savedWorksheets: WorksheetSummary[]
  /** Never saved, but kept by the autosave. */
  worksheetDrafts: WorksheetSummary[]
  activeWorksheetId: string | null
}

export type AboutTab = 'overview' | 'labs' | 'legal'
export type ThemePopoverTab = 'palette' | 'background'
export type BackgroundPickerTab = 'curated' | 'holiday' | 'custom'

/** Rows at hand, and what it takes to fetch all of them. */
export interface ExportPayload extends Pick<ResultsExportRequest, 'sql' | 'resultSetIndex' | 'ownSession'> {
  /** Where the rows come from, which need not be the connection that is open. */
  connectionId: string
  /** What they are called, in the file's name too. */
  tableName?: string
  /** Set where they are a table's. */
  table?: Pick<CatalogTable, 'schema' | 'name' | 'columns'>
  columns: ExportColumn[]
  rows: RowValues[]
  totalRowCount: number
  /** More rows follow, but nobody counted them: `totalRowCount` is only the least there are. */
  hasUncountedRows?: boolean
}

interface ExportModalState extends ExportPayload {
  open: boolean
}

interface DialogState {
  connectModalOpen: boolean
  connectInitialType: DataSourceType | null
  editingConnection: ConnectionProfile | null
  /** The dialog asks only for the credentials of `editingConnection`. */
  connectSignInMode: boolean
  saveProjectModalOpen: boolean
  openProjectModalOpen: boolean
  openProjectInitialFilePath: string | null
  sampleLibraryOpen: boolean
  samplePacksCache: SamplePackSummary[]
  exportModal: ExportModalState
  themePopoverOpen: boolean
  themePopoverInitialTab: ThemePopoverTab
  themePopoverBackgroundTab: BackgroundPickerTab | null
  commandPaletteOpen: boolean
  aboutModalOpen: boolean
  aboutModalInitialTab: AboutTab
}

export type WorkbenchState = FrameState &
  ConnectionState &
  SelectionState &
  TabState &
  TableGridState &
  SqlState &
  WizardState &
  SavedItemState &
  DialogState
