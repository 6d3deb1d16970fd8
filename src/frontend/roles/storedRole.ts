/*
 * Loads and saves the workspace role with its overrides as a single preference, sanitizing the
 * overrides in both directions.
 */
import { readPreference, writePreference } from '@/frontend/shell/preferences'
import { isRecord } from '@/shared/isRecord'
import { type RoleOverrides, sanitizeRoleOverrides } from '@/shared/roles/roleOverrides'
import { resolveWorkspaceRole, type WorkspaceRole } from '@/shared/roles/workspaceRole'

const NAME = 'workspaceRole'

interface StoredRole {
  role: WorkspaceRole
  overrides: RoleOverrides
}

export const loadStoredWorkspaceRole = (): StoredRole => {
  const stored = readPreference(NAME)
  // Anything but a record counts as empty, leaving role and overrides undefined for the resolving
  // and sanitizing that follow.
  const fields = isRecord(stored) ? stored : {}
  const role = resolveWorkspaceRole(fields.role)
  return { role, overrides: sanitizeRoleOverrides(role, fields.overrides) }
}

export const persistWorkspaceRole = (role: WorkspaceRole, overrides: RoleOverrides): void =>
  writePreference(NAME, { role, overrides: sanitizeRoleOverrides(role, overrides) })
