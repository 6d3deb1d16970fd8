/*
 * Gathers the active connection's id, SQL dialect, read-only state and offered capabilities from
 * the stores. It reads them without subscribing, so call it when the answer is needed instead of
 * keeping the result.
 */
import { offeredCapabilities } from '@/frontend/roles/offeredCapabilities'
import { useRoleStore } from '@/frontend/roles/roleStore'
import { useWorkbenchStore } from '@/frontend/state/workbench/workbenchStore'
import { isReadOnlySource } from '@/shared/connections/isReadOnlySource'

/** What the explorer's entries and actions depend on, as it is right now. */
export const currentSource = () => {
  const { catalog, connections, activeConnectionId } = useWorkbenchStore.getState()
  // May find nothing: `isReadOnly` is then false.
  const profile = connections.find(({ id }) => id === activeConnectionId)
  return {
    connectionId: activeConnectionId,
    dialect: catalog?.dialect ?? 'sqlite',
    isReadOnly: profile !== undefined && isReadOnlySource(profile),
    capabilities: offeredCapabilities(useRoleStore.getState().capabilities),
  }
}
