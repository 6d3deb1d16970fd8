import { preferenceKey, readPreference, writePreference } from '@/frontend/state/preferences'
import { type RoleOverrides, sanitizeRoleOverrides } from '@/shared/roles/roleOverrides'
import { resolveWorkspaceRole, type WorkspaceRole } from '@/shared/roles/workspaceRole'

const NAME = 'workspaceRole'

export const WORKSPACE_ROLE_STORAGE_KEY = preferenceKey(NAME)

export interface StoredRole {
  role: WorkspaceRole
  overrides: RoleOverrides
}

export const loadStoredWorkspaceRole = (): StoredRole => {
  const stored = readPreference(NAME)
  const { role: storedRole, overrides }: { role?: unknown; overrides?: unknown } =
    stored && typeof stored === 'object' ? stored : {}
  const role = resolveWorkspaceRole(storedRole)
  return { role, overrides: sanitizeRoleOverrides(role, overrides) }
}

export const persistWorkspaceRole = (role: WorkspaceRole, overrides: RoleOverrides): void =>
  writePreference(NAME, { role, overrides: sanitizeRoleOverrides(role, overrides) })
