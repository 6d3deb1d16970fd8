/**
 * Lists the known roles and turns a value of unknown origin into one of them, falling back to the
 * developer.
 */
const WORKSPACE_ROLES = ['developer', 'dba', 'analyst'] as const

/** Who the window is arranged for. */
export type WorkspaceRole = (typeof WORKSPACE_ROLES)[number]

const DEFAULT_WORKSPACE_ROLE: WorkspaceRole = 'developer'

const isWorkspaceRole = (value: unknown): value is WorkspaceRole =>
  WORKSPACE_ROLES.some((role) => role === value)

export const resolveWorkspaceRole = (value: unknown): WorkspaceRole =>
  isWorkspaceRole(value) ? value : DEFAULT_WORKSPACE_ROLE
