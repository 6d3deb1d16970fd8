import { ROLE_CAPABILITY_KEYS, type RoleCapabilities, type RoleCapabilityKey } from './roleCapabilities'
import { ROLE_PRESETS } from './rolePresets'
import type { WorkspaceRole } from './workspaceRole'

/** The switches that the user set otherwise than the role's preset has them. */
export type RoleOverrides = Partial<RoleCapabilities>

/** The known switches of a value that may come from anywhere. */
const readSwitches = (overrides: unknown): [RoleCapabilityKey, boolean][] => {
  if (!overrides || typeof overrides !== 'object') return []
  const given = new Map<string, unknown>(Object.entries(overrides))
  return ROLE_CAPABILITY_KEYS.flatMap((key) => {
    const value = given.get(key)
    return typeof value === 'boolean' ? [[key, value]] : []
  })
}

/** Keeps the switches that differ from the preset. Only this form is stored or handed out. */
export const sanitizeRoleOverrides = (role: WorkspaceRole, overrides: unknown): RoleOverrides => {
  const defaults = ROLE_PRESETS[role].defaultCapabilities
  return Object.fromEntries(readSwitches(overrides).filter(([key, value]) => value !== defaults[key]))
}

export const resolveRoleCapabilities = (role: WorkspaceRole, overrides: unknown): RoleCapabilities => ({
  ...ROLE_PRESETS[role].defaultCapabilities,
  ...Object.fromEntries(readSwitches(overrides)),
})

export const hasCustomRoleOverrides = (role: WorkspaceRole, overrides: unknown): boolean =>
  Object.keys(sanitizeRoleOverrides(role, overrides)).length > 0

export const applyCapabilityOverride = (
  role: WorkspaceRole,
  overrides: RoleOverrides,
  key: RoleCapabilityKey,
  value: boolean,
) => {
  const next = sanitizeRoleOverrides(role, { ...overrides, [key]: value })
  return {
    overrides: next,
    capabilities: resolveRoleCapabilities(role, next),
    hasOverrides: hasCustomRoleOverrides(role, next),
  }
}
