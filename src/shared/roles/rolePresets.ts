/*
 * Holds one fixed arrangement of the window for each role: its texts, the switches it starts with,
 * and the order of modes and sidebar sections. The user's overrides are laid over
 * `defaultCapabilities`, and the visibility functions then filter the orders by the result.
 * Changing a default also changes what counts as an override, since a stored value equal to the
 * new default is dropped when the overrides are next sanitized.
 */
import type { RoleCapabilities } from './roleCapabilities'
import type { SidebarSectionId, WorkspaceMode } from './workspaceParts'
import type { WorkspaceRole } from './workspaceRole'

export interface WorkspaceRolePreset {
  id: WorkspaceRole
  label: string
  shortLabel: string
  description: string
  searchPlaceholder: string
  featureChips: readonly string[]
  defaultCapabilities: Readonly<RoleCapabilities>
  /**
   * Must name a mode for the role ever to see it: `getVisibleModes` filters this list and adds
   * nothing. The type doesn't enforce completeness.
   */
  preferredModeOrder: readonly WorkspaceMode[]
  sidebarSectionOrder: readonly SidebarSectionId[]
  overviewVariant: WorkspaceRole
  /** What choosing a table in the command palette opens: its schema page or its rows. */
  defaultTableClickAction: 'schema' | 'data'
}

/**
 * A new switch must be given a value here, and is then on for every role that doesn't turn it off
 * below. The developer preset holds this very object, while the other two spread it into their
 * own.
 */
const EVERYTHING: Readonly<RoleCapabilities> = {
  showSqlEditor: true,
  showInsights: true,
  showWorksheets: true,
  showBrackwell: true,
  showAiAssistant: true,
  showProgrammability: true,
  allowInlineCellEditing: true,
  allowSchemaDdlTools: true,
  showTechnicalSchemaHealth: true,
}

const developer: WorkspaceRolePreset = {
  id: 'developer',
  label: 'Developer',
  shortLabel: 'Developer',
  description: 'Full SQL workbench, visual query builder, and interactive insights.',
  searchPlaceholder: 'Search tables, queries, insights, or commands…',
  featureChips: ['Explorer', 'Brackwell', 'SQL Editor', 'Vuzuveru', 'Worksheets', 'DDL & Editing'],
  defaultCapabilities: EVERYTHING,
  preferredModeOrder: ['explorer', 'wizard', 'sql', 'insights'],
  sidebarSectionOrder: ['insights', 'worksheets', 'savedQueries', 'databaseObjects', 'localFiles'],
  overviewVariant: 'developer',
  defaultTableClickAction: 'schema',
}

/**
 * Insights and worksheets start switched off but keep their places in the orders, so that a user
 * who turns them on finds them at the end.
 */
const dba: WorkspaceRolePreset = {
  id: 'dba',
  label: 'Database Administrator',
  shortLabel: 'DBA',
  description: 'Schema health, table & index designer, programmability, and SQL.',
  searchPlaceholder: 'Search tables, indexes, routines, SQL, or commands…',
  featureChips: ['Explorer', 'Brackwell', 'SQL Editor', 'Table & Index Designer', 'Procs & Triggers'],
  defaultCapabilities: {
    ...EVERYTHING,
    showInsights: false,
    showWorksheets: false,
  },
  preferredModeOrder: ['explorer', 'wizard', 'sql', 'insights'],
  sidebarSectionOrder: ['databaseObjects', 'savedQueries', 'localFiles', 'insights', 'worksheets'],
  overviewVariant: 'dba',
  defaultTableClickAction: 'schema',
}

/**
 * Four switches are off, so the analyst starts without routines, inline editing, designer or
 * schema health, yet keeps all four modes.
 */
const analyst: WorkspaceRolePreset = {
  id: 'analyst',
  label: 'Data Analyst',
  shortLabel: 'Analyst',
  description: 'Dashboards, worksheets, visual & SQL queries, and safe read-only data exploration.',
  searchPlaceholder: 'Search dashboards, insights, worksheets, queries, or tables…',
  featureChips: ['Vuzuveru & Dashboards', 'Worksheets', 'Brackwell', 'SQL Queries', 'Read-Only Tables'],
  defaultCapabilities: {
    ...EVERYTHING,
    showProgrammability: false,
    allowInlineCellEditing: false,
    allowSchemaDdlTools: false,
    showTechnicalSchemaHealth: false,
  },
  preferredModeOrder: ['insights', 'wizard', 'sql', 'explorer'],
  sidebarSectionOrder: ['insights', 'worksheets', 'savedQueries', 'databaseObjects', 'localFiles'],
  overviewVariant: 'analyst',
  defaultTableClickAction: 'data',
}

/**
 * Keyed by role, so a new role fails to compile until it has a preset; `ROLE_LIST` has no such
 * check.
 */
export const ROLE_PRESETS: Readonly<Record<WorkspaceRole, WorkspaceRolePreset>> = { developer, dba, analyst }

/** The order wherever the roles stand side by side. */
export const ROLE_LIST: readonly WorkspaceRolePreset[] = [dba, developer, analyst]
