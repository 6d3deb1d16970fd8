/*
 * Declares the signatures of the workbench's actions, grouped by concern, and joins the groups
 * into one type. It has no runtime code: every import is type-only. Callers name tabs, tables and
 * connections by string keys, and much of what an action does shows up in `WorkbenchState` rather
 * than in its return value. Where a caller needs an answer at once, the signature gives an
 * `Outcome`, a boolean, a record or null. A group can also be used alone, as `createWizardActions`
 * does with `WizardActions`.
 */
import type { showToast } from '@/frontend/shell/toasts'
import type { GridSnapshotPayload } from '@/frontend/worksheets/gridSnapshotPayload'
import type { ConnectionProfile } from '@/shared/connections/connectionProfile'
import type { RowValues } from '@/shared/data/cellValue'
import type { DataSourceType } from '@/shared/data/dataSourceType'
import type { ResultSet } from '@/shared/data/queryResult'
import type { CatalogRoutine, CatalogTable, SchemaCatalog } from '@/shared/data/schemaCatalog'
import type { SqlDialect } from '@/shared/data/sqlDialect'
import type { TableSortSpec } from '@/shared/data/tableSort'
import type { QueryGraphIr, QueryGraphTable } from '@/shared/designer/queryGraphIr'
import type { FederationConnectionId } from '@/shared/federation/federationConnectionId'
import type { InsightRecord } from '@/shared/insights/insightRecord'
import type { InsightSource } from '@/shared/insights/insightSource'
import type { VisualType } from '@/shared/insights/visualType'
import type { LibraryViewCategory } from '@/shared/library/libraryCategory'
import type { Outcome } from '@/shared/outcome'
import type { SavedQuery } from '@/shared/queries/savedQuery'
import type { RoleCapabilities } from '@/shared/roles/roleCapabilities'
import type { WorkbenchView } from '@/shared/roles/workspaceParts'
import type { WorkspaceRole } from '@/shared/roles/workspaceRole'
import type { SampleLibraryListing } from '@/shared/samples/sampleLibraryListing'
import type { CreatableObjectKind } from '@/shared/sql/templates/creatableObjectKind'
import type { WorksheetSummary } from '@/shared/worksheets/worksheetSummary'
import type { GridSql } from './sql/gridSql'
import type { ResultsGridViewState } from './sql/resultsGridViewState'
import type { SqlTab } from './sql/sqlTab'
import type { TableForms } from './tableForms'
import type { GridCellPatch, UnsavedRowChanges } from './tableGrid/tableGridSession'
import type { TableSubView } from './tabs/workspaceTab'
import type {
  AboutTab,
  BackgroundPickerTab,
  ConnectionMode,
  ExportPayload,
  ThemePopoverTab,
} from './workbenchState'

export interface FrameActions {
  bootstrap: () => Promise<void>
  /** Shows the view, with the tab that belongs to it. */
  setActiveView: (view: WorkbenchView) => void
  /**
   * Typed from the shell's own function, so a changed parameter there reaches this action without
   * an edit here.
   */
  showToast: typeof showToast
  clearToast: () => void
}

/**
 * Three openers lead to one connect dialog with a single `connectModalOpen` flag and a single
 * closer. Editing and signing in both need a whole profile; `connectSignInMode` in the state tells
 * them apart.
 */
export interface DialogActions {
  openConnectModal: (initialType?: DataSourceType) => void
  openEditConnectionModal: (profile: ConnectionProfile) => void
  openSignInConnectionModal: (profile: ConnectionProfile) => void
  closeConnectModal: () => void
  openSaveProjectModal: () => void
  closeSaveProjectModal: () => void
  openOpenProjectModal: (filePath?: string) => void
  closeOpenProjectModal: () => void
  openExportModal: (payload: ExportPayload) => void
  closeExportModal: () => void
  setThemePopoverOpen: (open: boolean) => void
  openThemePopover: (options?: { tab?: ThemePopoverTab; backgroundTab?: BackgroundPickerTab }) => void
  toggleThemePopover: () => void
  setCommandPaletteOpen: (open: boolean) => void
  openAboutModal: (tab?: AboutTab) => void
  setAboutModalOpen: (open: boolean) => void
}

/**
 * A toggle depends on the current value and a setter names the wanted one. Two toggles cancel out,
 * while two `setPresentMode(true)` calls ask for the same thing, so code that may run twice needs
 * the setter.
 */
export interface PaneActions {
  toggleSidebar: () => void
  setSidebarCollapsed: (collapsed: boolean) => void
  togglePresentMode: () => void
  setPresentMode: (on: boolean) => void
  toggleAiDrawer: () => void
  setAiDrawerOpen: (open: boolean) => void
  askAiWithPrompt: (prompt: string) => void
  /**
   * Gives no prompt back: whoever takes the question reads `pendingAiPrompt` from the state before
   * making this call.
   */
  consumePendingAiPrompt: () => void
}

/**
 * `onFailure` exists because `connectToProfile` resolves to a bare boolean, which has no room for
 * a reason.
 */
export interface ConnectOptions {
  /** The user has seen that credentials are missing and goes without. */
  asIs?: boolean
  /** What `mayLeaveWorkspace` has asked about already. */
  givenUp?: Map<string, unknown>
  /** Takes the reason of a failure, which otherwise shows for a moment. */
  onFailure?: (error: string) => void
}

/**
 * Several of these calls can overlap. After an await the active connection may be another one, and
 * comparing `connectionEpoch` with the number noted before it tells whether a reply still belongs
 * here.
 */
export interface ConnectionActions {
  refreshConnections: () => Promise<Outcome>
  /** Returns whether the profile is now the active, live connection. */
  connectToProfile: (connectionId: string, options?: ConnectOptions) => Promise<boolean>
  /** The user stays here, so another connection that is being opened won't replace this one. */
  stayOnConnection: () => void
  /**
   * `mode` admits only the two states that have no live connection. `Extract` drops a name that is
   * no longer in `ConnectionMode` without an error here, so renaming one there narrows this
   * parameter silently.
   */
  openOfflineProjectConnection: (
    profile: ConnectionProfile,
    mode?: Extract<ConnectionMode, 'needs_auth' | 'missing_file'>,
  ) => Promise<void>
  disconnectActive: () => Promise<void>
  duplicateConnection: (connectionId: string) => Promise<Outcome>
  deleteConnection: (connectionId: string) => Promise<void>
  refreshCatalog: (forceRefresh?: boolean) => Promise<void>
  /** A catalog of another connection than the active one is left out. */
  applyCatalogUpdate: (catalog: SchemaCatalog) => void
}

export interface SampleActions {
  openSampleZozorUd: () => Promise<void>
  openSampleLibrary: () => void
  closeSampleLibrary: () => void
  loadSamplePacksCache: () => Promise<SampleLibraryListing>
  launchSamplePack: (packId: string) => Promise<void>
  resetSamplePack: (packId: string) => Promise<Outcome>
}

/**
 * The state allows a selected table or a selected routine but not both, so an action that sets one
 * has to clear the other.
 */
export interface SelectionActions {
  reconcileForRole: (role: WorkspaceRole, capabilities: RoleCapabilities) => void
  /**
   * `openGrid` comes before the options, so a caller that only wants to pin writes
   * `selectTable(table, undefined, { pin: true })`.
   */
  selectTable: (table: CatalogTable, openGrid?: boolean, options?: { pin?: boolean }) => void
  selectRoutine: (routine: CatalogRoutine, options?: { pin?: boolean }) => void
  clearSelection: () => void
}

/**
 * Sessions and forms are kept by the table's full name, so several tables can hold staged work
 * side by side. The limit, page, sort and filter setters name no table: they concern the one
 * current grid, `gridTable`.
 */
export interface TableGridActions {
  /** Never loads over staged edits: the table then shows the rows they belong to. */
  openTableGrid: (
    table: CatalogTable,
    limit?: number,
    page?: number,
    sortByOverride?: TableSortSpec[],
  ) => Promise<void>
  cancelTableGridLoading: () => void
  setTableTabSubView: (tableFullName: string, subView: TableSubView) => void
  /** Staged edits and the new row stay with the table until they are saved, discarded or its tab closes. */
  setUnsavedRowChanges: (tableFullName: string, unsaved: UnsavedRowChanges) => void
  /** What is typed in a form stays until the form or the table's tab closes. */
  keepTableForms: (tableFullName: string, forms: TableForms) => void
  patchTableGridCells: (tableFullName: string, patches: GridCellPatch[]) => void
  appendTableGridRow: (tableFullName: string, insertedRow: RowValues) => void
  /**
   * The row is named by position, not by a key, so an index noted before another row was added or
   * removed may point at a different row.
   */
  removeTableGridRow: (tableFullName: string, rowIndex: number) => void
  setGridLimit: (limit: number) => Promise<void>
  setGridPage: (page: number) => Promise<void>
  setGridSort: (sortBy: TableSortSpec[]) => Promise<void>
  setGridFilter: (filter: string) => void
}

export interface TabActions {
  openLibraryTab: (category: LibraryViewCategory, options?: { initialSearch?: string }) => void
  activateWorkspaceTab: (tabId: string) => void
  promoteWorkspaceTab: (tabId: string) => void
  setTableTabDirty: (tableFullName: string, dirty: boolean) => void
  /**
   * This and the two confirm calls answer `pendingTabClosePrompt`. They take no tab ids, so the
   * tabs concerned have to come from that prompt, which must still be in the state when they run.
   */
  dismissPendingTabClose: () => void
  confirmDiscardAndCloseTabs: () => void
  confirmSaveAndCloseTabs: () => Promise<void>
  /** Unsaved work raises the prompt, unless `force` is set. */
  closeWorkspaceTab: (tabId: string, options?: { force?: boolean }) => void
  /**
   * Unlike `closeWorkspaceTab`, the three bulk closers have no `force` option, so a caller can't
   * ask them to skip the prompt.
   */
  closeOtherWorkspaceTabs: (anchorTabId: string) => void
  closeWorkspaceTabsToRight: (anchorTabId: string) => void
  closeAllWorkspaceTabs: () => void
  togglePinWorkspaceTab: (tabId: string) => void
  /**
   * Any move has to keep the order that `workspaceTabs` promises, so an unpinned tab can't end up
   * before a pinned one.
   */
  reorderWorkspaceTabs: (movedTabId: string, targetTabId: string) => void
  cycleWorkspaceTab: (direction: 1 | -1) => void
  /**
   * Takes the workspace tab's own id, not the `sqlTabId` that the SQL actions take. Both are plain
   * strings, so the compiler won't notice a mix-up.
   */
  duplicateWorkspaceSqlTab: (tabId: string) => void
  openInsightWorkspaceTab: (tab: InsightTabContent & { sessionKey: string }) => void
  syncInsightWorkspaceTab: (sessionKey: string, patch: Partial<InsightTabContent>) => void
  openFederationSandbox: (preselectedConnectionId?: string) => void
}

/**
 * The session key is left out on purpose of typing: a sync patch then has no field for the key by
 * which its tab is found.
 */
interface InsightTabContent {
  title: string
  visualHint: VisualType
  dirty: boolean
}

export interface SavedQueryActions {
  refreshSavedQueries: (connectionId?: string) => Promise<void>
  saveSqlTab: (sqlTabId: string, name?: string) => Promise<SavedQuery | null>
  saveWizardQuery: (name?: string) => Promise<SavedQuery | null>
  /**
   * Without `forcedMode` the caller leaves the choice of editor to the action. Forcing it without
   * a run takes a value in between: `openSavedQuery(query, false, 'wizard')`.
   */
  openSavedQuery: (query: SavedQuery, runAfterOpen?: boolean, forcedMode?: 'sql' | 'wizard') => Promise<void>
  renameSavedQuery: (queryId: string, name: string) => Promise<Outcome>
  deleteSavedQueries: (queryIds: string[]) => Promise<Outcome>
}

export interface SqlActions {
  createSqlTab: (title?: string, initialSql?: string, options?: NewSqlTabOptions) => string
  openNewObjectDdlTab: (
    kind: CreatableObjectKind,
    options?: {
      schema?: string
      objectName?: string
      targetTableName?: string
      targetTableSchema?: string
    },
  ) => string | null
  updateSqlTabContent: (sqlTabId: string, sql: string, gridSql?: GridSql) => void
  setActiveResultSetIndex: (sqlTabId: string, index: number) => void
  setSqlTabResultsMaximized: (sqlTabId: string, maximized: boolean) => void
  setSqlTabResultsGridState: (sqlTabId: string, gridState: ResultsGridViewState) => void
  /** Runs what ran last again: the selection after a selection run, else the whole text. */
  setSqlTabMaxRows: (sqlTabId: string, maxRows: number) => Promise<void>
  /**
   * A run can raise `destructivePrompt` or `parameterPrompt`. `confirmed` and
   * `skipParameterPrompt` are for the call that follows the answer, so that the same question
   * isn't raised again. To confirm the tab's own text, leave the override undefined:
   * `runSqlInTab(id, undefined, true)`.
   */
  runSqlInTab: (
    sqlTabId: string,
    sqlOverride?: string,
    confirmed?: boolean,
    options?: { skipParameterPrompt?: boolean; wasSelection?: boolean; given?: string },
  ) => Promise<void>
  cancelSqlInTab: (sqlTabId: string) => Promise<void>
  /**
   * Needs no tab id, because the state holds at most one such prompt for all SQL tabs together.
   */
  dismissDestructivePrompt: () => void
  dismissParameterPrompt: () => void
}

/**
 * Picked from `SqlTab`, so the field types follow it. A field that isn't listed can't be set while
 * the tab is created.
 */
type NewSqlTabOptions = Partial<
  Pick<
    SqlTab,
    | 'dirty'
    | 'cleanSql'
    | 'savedQueryId'
    | 'originWizardIr'
    | 'originWizardSql'
    | 'connectionId'
    | 'leftBehind'
  >
>

/**
 * `wizardSql` can lag behind `wizardIr` after an edit. Code that needs both awaits
 * `settleWizardSql`, which waits again if a newer edit has replaced `wizardSqlWritten` in the
 * meantime.
 */
export interface WizardActions {
  openFederationInWizard: (sessionId: string) => Promise<void>
  /** `markDirty` is false for a graph that the program draws by itself. */
  setWizardIr: (ir: QueryGraphIr, options?: { markDirty?: boolean }) => Promise<void>
  moveWizardTables: (tables: QueryGraphTable[]) => void
  /**
   * The title counts as part of the query in `withWizardEdit`. From an unchanged query, going from
   * title A to B sets `wizardDirty`, and going back to A clears it.
   */
  setWizardTitle: (title: string) => void
  openTableInWizard: (table: CatalogTable, position?: { x: number; y: number }) => Promise<void>
  /** The number of joins added. */
  autoJoinWizardTables: () => number
  /** Without `meta` the wizard starts unlinked. */
  openSqlInWizard: (sql: string, dialect?: SqlDialect, meta?: WizardSqlMeta) => Promise<void>
  setWizardLimit: (limit: number) => Promise<void>
  runWizardInline: () => Promise<void>
  setWizardInlineResultsMaximized: (maximized: boolean) => void
  clearWizardInlineResult: () => void
  openWizardSqlInEditor: () => Promise<void>
}

/**
 * The title, the two ids and the connection match fields of the query that `startWizardQuery`
 * takes. There a missing link is stored as null, and a null connection means the active one.
 */
export interface WizardSqlMeta {
  title?: string
  savedQueryId?: string
  sourceSqlTabId?: string
  originWizardIr?: QueryGraphIr
  originWizardSql?: string
  connectionId?: FederationConnectionId
}

/** What becomes an insight: rows at hand, a table, a saved query, or only the source. */
interface InsightOpenRequest {
  /**
   * The only required field. The type doesn't make the others exclude each other, so a request may
   * carry both a table and a result set.
   */
  source: InsightSource
  table?: CatalogTable
  savedQuery?: SavedQuery
  resultSet?: ResultSet
  executionTimeMs?: number
  /** Of the result that `resultSet` belongs to. */
  ownSession?: string
  name?: string
  /** The active connection when absent. */
  connectionId?: string
  dialect?: SqlDialect
}

export interface HandOffActions {
  openSavedInsightInTab: (insight: InsightRecord, dialect?: SqlDialect) => Promise<void>
  openInInsights: (request: InsightOpenRequest) => Promise<void>
  loadSavedWorksheets: (connectionId?: string) => Promise<void>
  openSavedWorksheet: (worksheet: WorksheetSummary) => Promise<void>
  /** The new worksheet's id. */
  openGridInWorksheet: (payload: GridSnapshotPayload) => string | null
  /**
   * May return null, so check the result before using it as a worksheet id.
   */
  openBlankWorksheet: (name?: string) => string | null
  /**
   * `isDraft` and `dirty` are separate facts: a worksheet that was saved once can still have
   * unsaved changes.
   */
  syncWorksheetWorkspaceTab: (
    worksheetId: string,
    patch: { title?: string; isDraft?: boolean; dirty?: boolean },
  ) => void
  renameSavedWorksheet: (worksheetId: string, name: string) => Promise<Outcome>
  duplicateSavedWorksheet: (worksheetId: string) => Promise<Outcome>
  /**
   * Drafts are listed in `worksheetDrafts`, apart from `savedWorksheets`; the id alone doesn't say
   * which kind it is.
   */
  deleteSavedWorksheet: (worksheetId: string, isDraft?: boolean) => Promise<Outcome>
}

/**
 * A group belongs to the whole only once it is listed here. Action names must differ between
 * groups: an intersection reports no clash between two functions of the same name but merges them
 * into overloads.
 */
export type WorkbenchActions = FrameActions &
  DialogActions &
  PaneActions &
  ConnectionActions &
  SampleActions &
  SelectionActions &
  TableGridActions &
  TabActions &
  SavedQueryActions &
  SqlActions &
  WizardActions &
  HandOffActions
