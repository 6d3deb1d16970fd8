import { useWorkbenchStore } from '@/frontend/state/workbench/workbenchStore'
import type { RoleCapabilityKey } from '@/shared/roles/roleCapabilities'
import type { WorkspaceRole } from '@/shared/roles/workspaceRole'
import { useRoleStore } from './roleStore'

/** The workspace moves off whatever has just been hidden. */
const reconcile = () => {
  const { role, capabilities } = useRoleStore.getState()
  useWorkbenchStore.getState().reconcileForRole(role, capabilities)
}

/** Drops the overrides, also when the role stays. */
export const changeRole = (role: WorkspaceRole): void => {
  useRoleStore.getState().setRole(role)
  reconcile()
}

export const handleToggleCapability = (key: RoleCapabilityKey, value: boolean): void => {
  useRoleStore.getState().setCapabilityOverride(key, value)
  reconcile()
}

export const handleResetOverrides = (): void => {
  useRoleStore.getState().resetOverrides()
  reconcile()
}
