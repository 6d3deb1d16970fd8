import type { CatalogRoutine } from '@/shared/data/schemaCatalog'
import type { VisualType } from '@/shared/insights/visualType'
import type { LibraryViewCategory } from '@/shared/library/libraryCategory'

/** One entry of the tab strip. What it shows is named by the fields of its kind. */
export type WorkspaceTab =
  | OverviewTab
  | TableTab
  | RoutineTab
  | SqlWorkspaceTab
  | WizardTab
  | InsightTab
  | WorksheetTab
  | LibraryTab
  | FederationTab

interface TabBase {
  id: string
  title: string
  isPinned?: boolean
  /** The next preview of the same kind takes this tab's place. */
  isPreview?: boolean
  /** Opened under a role that hides its kind: it stays in sight until the role changes. */
  isRevealed?: boolean
  /** Unsaved changes, as last told by the view that shows the tab. */
  dirty?: boolean
}

interface OverviewTab extends TabBase {
  kind: 'overview'
}

export interface TableTab extends TabBase {
  kind: 'table'
  tableFullName: string
  tableSubView: TableSubView
}

export type TableSubView = 'schema' | 'data'

export interface RoutineTab extends TabBase {
  kind: 'routine'
  routineKey: string
  /** A procedure and a function may share their name. */
  routineKind: CatalogRoutine['kind']
}

export interface SqlWorkspaceTab extends TabBase {
  kind: 'sql'
  sqlTabId: string
}

export interface WizardTab extends TabBase {
  kind: 'wizard'
}

export interface InsightTab extends TabBase {
  kind: 'insight'
  /** The insight store's key of the session shown. */
  insightTabId: string
  /** Picks the tab's icon. */
  visualHint: VisualType
}

export interface WorksheetTab extends TabBase {
  kind: 'worksheet'
  worksheetId: string
  isDraft: boolean
}

export interface LibraryTab extends TabBase {
  kind: 'library'
  libraryCategory: LibraryViewCategory
}

interface FederationTab extends TabBase {
  kind: 'federation'
}

export const OVERVIEW_TAB_ID = 'tab-overview'

export const createInitialWorkspaceTabs = (): WorkspaceTab[] => [
  { id: OVERVIEW_TAB_ID, kind: 'overview', title: 'Overview', isPinned: true },
]

export const LIBRARY_TAB_ID = 'tab-library'
export const FEDERATION_TAB_ID = 'tab-federation'

/** One counter for all prefixes, for the life of the window. */
let workspaceTabCounter = 1

export const nextWorkspaceTabId = (prefix: 'tbl' | 'rtn' | 'sql' | 'wizard' | 'ins' | 'ws'): string => {
  const id = `wtab-${prefix}-${workspaceTabCounter}`
  workspaceTabCounter += 1
  return id
}

/** The first SQL tab is there from the start. */
let tabCounter = 2

export const nextSqlTabNumber = (): number => {
  const number = tabCounter
  tabCounter += 1
  return number
}
