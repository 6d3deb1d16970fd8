/*
 * Decides which modes, sidebar sections, tabs, views and library categories are shown under a set
 * of switches. Each kind of part has a table naming the one switch it needs, or `nothing`, and the
 * functions look the part up there and let `isMet` judge. The tables are complete records, so a
 * new part fails to compile until its need is stated. A role contributes only the order of modes
 * and sections; what is visible depends on the capabilities passed in, which must already include
 * the user's overrides.
 */
import { LIBRARY_VIEW_CATEGORIES, type LibraryViewCategory } from '@/shared/library/libraryCategory'
import type { RoleCapabilities, RoleCapabilityKey } from './roleCapabilities'
import { ROLE_PRESETS } from './rolePresets'
import type { SidebarSectionId, WorkbenchView, WorkspaceMode, WorkspaceTabKind } from './workspaceParts'
import type { WorkspaceRole } from './workspaceRole'

/** The switch that must be on for a view, section or tab to be shown. */
type Need = RoleCapabilityKey | 'nothing'

/** Unknown views, sections and tabs, which another version may have stored, stay hidden. */
const isMet = (need: Need | undefined, capabilities: RoleCapabilities): boolean =>
  need === 'nothing' || (need !== undefined && capabilities[need] === true)

const MODE_NEEDS: Record<WorkspaceMode, Need> = {
  explorer: 'nothing',
  wizard: 'showBrackwell',
  sql: 'showSqlEditor',
  insights: 'showInsights',
}

const SECTION_NEEDS: Record<SidebarSectionId, Need> = {
  insights: 'showInsights',
  worksheets: 'showWorksheets',
  savedQueries: 'nothing',
  databaseObjects: 'nothing',
  localFiles: 'nothing',
}

/**
 * A routine has a tab kind of its own, whereas among the views it appears as the explorer with a
 * routine selected.
 */
const TAB_NEEDS: Record<WorkspaceTabKind, Need> = {
  overview: 'nothing',
  table: 'nothing',
  library: 'nothing',
  federation: 'nothing',
  routine: 'showProgrammability',
  sql: 'showSqlEditor',
  wizard: 'showBrackwell',
  insight: 'showInsights',
  worksheet: 'showWorksheets',
}

/**
 * The entry for `explorer` counts only while no routine is selected;
 * `isViewAllowedForCapabilities` replaces it otherwise.
 */
const VIEW_NEEDS: Record<WorkbenchView, Need> = {
  home: 'nothing',
  explorer: 'nothing',
  grid: 'nothing',
  library: 'nothing',
  federation: 'nothing',
  sql: 'showSqlEditor',
  insights: 'showInsights',
  worksheet: 'showWorksheets',
  wizard: 'showBrackwell',
}

const CATEGORY_NEEDS: Record<LibraryViewCategory, Need> = {
  favorites: 'nothing',
  savedQueries: 'nothing',
  tables: 'nothing',
  views: 'nothing',
  insights: 'showInsights',
  worksheets: 'showWorksheets',
  procedures: 'showProgrammability',
  functions: 'showProgrammability',
  triggers: 'showProgrammability',
}

/**
 * The filter keeps the preset's order and returns a new array, so callers can't disturb the preset
 * through it.
 */
export const getVisibleModes = (role: WorkspaceRole, capabilities: RoleCapabilities): WorkspaceMode[] =>
  ROLE_PRESETS[role].preferredModeOrder.filter((mode) => isMet(MODE_NEEDS[mode], capabilities))

export const getVisibleSidebarSections = (
  role: WorkspaceRole,
  capabilities: RoleCapabilities,
): SidebarSectionId[] =>
  ROLE_PRESETS[role].sidebarSectionOrder.filter((section) => isMet(SECTION_NEEDS[section], capabilities))

export const isTabVisibleForCapabilities = (
  tabKind: WorkspaceTabKind,
  capabilities: RoleCapabilities,
): boolean => isMet(TAB_NEEDS[tabKind], capabilities)

export const isWorkspaceTabVisible = (
  tab: { kind: WorkspaceTabKind },
  capabilities: RoleCapabilities,
): boolean => isTabVisibleForCapabilities(tab.kind, capabilities)

/**
 * With `showProgrammability` off, the explorer is allowed without a selected routine and refused
 * with one. For other views the selection makes no difference.
 */
export const isViewAllowedForCapabilities = (
  view: WorkbenchView,
  hasSelectedRoutine: boolean,
  capabilities: RoleCapabilities,
): boolean =>
  isMet(view === 'explorer' && hasSelectedRoutine ? 'showProgrammability' : VIEW_NEEDS[view], capabilities)

export const isLibraryCategoryVisibleForCapabilities = (
  category: LibraryViewCategory,
  capabilities: RoleCapabilities,
): boolean => isMet(CATEGORY_NEEDS[category], capabilities)

/**
 * The order is that of `LIBRARY_VIEW_CATEGORIES`, the same for all roles.
 */
export const getVisibleLibraryCategories = (capabilities: RoleCapabilities): LibraryViewCategory[] =>
  LIBRARY_VIEW_CATEGORIES.filter((category) =>
    isLibraryCategoryVisibleForCapabilities(category, capabilities),
  )
