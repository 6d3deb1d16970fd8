import { useRoleStore } from '@/frontend/roles/roleStore'
import { findActiveProfile } from '@/frontend/state/workbench/connections/findActiveProfile'
import { useWorkbenchStore } from '@/frontend/state/workbench/workbenchStore'
import { isReadOnlySource } from '@/shared/connections/isReadOnlySource'

/** What the menus and actions of items depend on, as it is right now. */
export const currentSource = () => {
  const state = useWorkbenchStore.getState()
  const profile = findActiveProfile(state)
  return {
    connectionId: state.activeConnectionId,
    dialect: state.catalog?.dialect ?? 'sqlite',
    isReadOnly: profile !== undefined && isReadOnlySource(profile),
    capabilities: useRoleStore.getState().capabilities,
  }
}
