import { create } from 'zustand'
import { preferenceKey, writePreference } from '@/frontend/shell/preferences'
import type { RoleCapabilities, RoleCapabilityKey } from '@/shared/roles/roleCapabilities'
import {
  applyCapabilityOverride,
  hasCustomRoleOverrides,
  type RoleOverrides,
  resolveRoleCapabilities,
} from '@/shared/roles/roleOverrides'
import { ROLE_PRESETS, type WorkspaceRolePreset } from '@/shared/roles/rolePresets'
import type { WorkspaceRole } from '@/shared/roles/workspaceRole'
import { loadStoredWorkspaceRole, persistWorkspaceRole, WORKSPACE_ROLE_STORAGE_KEY } from './storedRole'

const NAME = 'roleWelcomeSeen'

const ROLE_WELCOME_SEEN_STORAGE_KEY = preferenceKey(NAME)

/** Whoever chose a role or changed a switch before needs no welcome. */
const shouldOpenRoleWelcomeOnStartup = (): boolean => {
  try {
    return [ROLE_WELCOME_SEEN_STORAGE_KEY, WORKSPACE_ROLE_STORAGE_KEY].every(
      (key) => !localStorage.getItem(key),
    )
  } catch {
    return false
  }
}

const markRoleWelcomeSeen = (): void => writePreference(NAME, true)

interface RoleState {
  role: WorkspaceRole
  overrides: RoleOverrides
  /** Follows from role and overrides. */
  capabilities: RoleCapabilities
  hasOverrides: boolean
  rolePopoverOpen: boolean
  roleWelcomeOpen: boolean
  /** Drops the overrides, also when the role stays. */
  setRole: (nextRole: WorkspaceRole) => void
  setCapabilityOverride: (key: RoleCapabilityKey, value: boolean) => void
  resetOverrides: () => void
  setRolePopoverOpen: (open: boolean) => void
  toggleRolePopover: () => void
  openRoleWelcome: () => void
  dismissRoleWelcome: () => void
}

const stateOf = (role: WorkspaceRole, overrides: RoleOverrides) => ({
  role,
  overrides,
  capabilities: resolveRoleCapabilities(role, overrides),
  hasOverrides: hasCustomRoleOverrides(role, overrides),
})

/** Whoever changes the role or a switch then asks the workbench store to reconcile its views and tabs. */
export const useRoleStore = create<RoleState>((set, get) => {
  const stored = loadStoredWorkspaceRole()

  const choose = (role: WorkspaceRole, overrides: RoleOverrides) => {
    persistWorkspaceRole(role, overrides)
    set(stateOf(role, overrides))
  }

  return {
    ...stateOf(stored.role, stored.overrides),
    rolePopoverOpen: false,
    roleWelcomeOpen: shouldOpenRoleWelcomeOnStartup(),
    setRole: (nextRole) => choose(nextRole, {}),
    setCapabilityOverride: (key, value) => {
      const { role, overrides } = get()
      choose(role, applyCapabilityOverride(role, overrides, key, value).overrides)
    },
    resetOverrides: () => choose(get().role, {}),
    setRolePopoverOpen: (open) => set({ rolePopoverOpen: open }),
    toggleRolePopover: () => set({ rolePopoverOpen: !get().rolePopoverOpen }),
    openRoleWelcome: () => set({ roleWelcomeOpen: true, rolePopoverOpen: false }),
    dismissRoleWelcome: () => {
      markRoleWelcomeSeen()
      set({ roleWelcomeOpen: false })
    },
  }
})

export const selectActiveRoleMeta = (state: { role: WorkspaceRole }): WorkspaceRolePreset =>
  ROLE_PRESETS[state.role]

/** The same record until the role or one of its switches changes. */
export const useCapabilities = (): RoleCapabilities => useRoleStore((state) => state.capabilities)
