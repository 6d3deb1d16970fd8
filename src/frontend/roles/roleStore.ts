/*
 * Holds the workspace role, the overrides to its capabilities, and whether the role popover is
 * open. The stored preference supplies the first state; after that each change of role or override
 * runs through `choose`, which writes the preference and then publishes the new state.
 * Capabilities and the customized flag are recomputed from role and overrides each time, so they
 * can't drift apart.
 */
import { create } from 'zustand'
import { readPreference, writePreference } from '@/frontend/shell/preferences'
import { isRecord } from '@/shared/isRecord'
import type { RoleCapabilities, RoleCapabilityKey } from '@/shared/roles/roleCapabilities'
import {
  applyCapabilityOverride,
  hasCustomRoleOverrides,
  type RoleOverrides,
  resolveRoleCapabilities,
  sanitizeRoleOverrides,
} from '@/shared/roles/roleOverrides'
import { ROLE_PRESETS, type WorkspaceRolePreset } from '@/shared/roles/rolePresets'
import { resolveWorkspaceRole, type WorkspaceRole } from '@/shared/roles/workspaceRole'

const NAME = 'workspaceRole'

interface StoredRole {
  role: WorkspaceRole
  overrides: RoleOverrides
}

const loadStoredWorkspaceRole = (): StoredRole => {
  const stored = readPreference(NAME)
  // A preference that is missing or not a record is read as one without fields, so the two checks
  // below still run.
  const fields = isRecord(stored) ? stored : {}
  const role = resolveWorkspaceRole(fields.role)
  // The overrides are checked against the resolved role, not the stored text, so the role has to
  // be resolved first.
  return { role, overrides: sanitizeRoleOverrides(role, fields.overrides) }
}

const persistWorkspaceRole = (role: WorkspaceRole, overrides: RoleOverrides): void =>
  writePreference(NAME, { role, overrides: sanitizeRoleOverrides(role, overrides) })

interface RoleState {
  role: WorkspaceRole
  overrides: RoleOverrides
  /** Follows from role and overrides. */
  capabilities: RoleCapabilities
  hasOverrides: boolean
  rolePopoverOpen: boolean
  /** Drops the overrides, also when the role stays. */
  setRole: (nextRole: WorkspaceRole) => void
  setCapabilityOverride: (key: RoleCapabilityKey, value: boolean) => void
  resetOverrides: () => void
  setRolePopoverOpen: (open: boolean) => void
  toggleRolePopover: () => void
}

/**
 * Builds the four dependent fields together. Setting `role` or `overrides` without it would leave
 * the capabilities stale.
 */
const stateOf = (role: WorkspaceRole, overrides: RoleOverrides) => ({
  role,
  overrides,
  capabilities: resolveRoleCapabilities(role, overrides),
  hasOverrides: hasCustomRoleOverrides(role, overrides),
})

/** Whoever changes the role or a switch then asks the workbench store to reconcile its views and tabs. */
export const useRoleStore = create<RoleState>((set, get) => {
  const stored = loadStoredWorkspaceRole()

  // Writes first, so the preference is already up to date when subscribers hear of the change.
  const choose = (role: WorkspaceRole, overrides: RoleOverrides) => {
    persistWorkspaceRole(role, overrides)
    set(stateOf(role, overrides))
  }

  return {
    ...stateOf(stored.role, stored.overrides),
    rolePopoverOpen: false,
    setRole: (nextRole) => choose(nextRole, {}),
    setCapabilityOverride: (key, value) => {
      // Read at the time of the call, so two switches set in a row both end up in the overrides.
      const { role, overrides } = get()
      choose(role, applyCapabilityOverride(role, overrides, key, value).overrides)
    },
    resetOverrides: () => choose(get().role, {}),
    // Bypasses `choose`: the popover flag is never stored, and a new window starts with it closed.
    setRolePopoverOpen: (open) => set({ rolePopoverOpen: open }),
    toggleRolePopover: () => set({ rolePopoverOpen: !get().rolePopoverOpen }),
  }
})

/**
 * Returns the entry of the preset table itself, so as a selector it gives the same object until
 * the role changes.
 */
export const selectActiveRoleMeta = (state: { role: WorkspaceRole }): WorkspaceRolePreset =>
  ROLE_PRESETS[state.role]

/** The same record until the role or one of its switches changes. */
export const useCapabilities = (): RoleCapabilities => useRoleStore((state) => state.capabilities)
