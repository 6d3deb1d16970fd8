import type { WorkbenchState } from '@/frontend/state/workbench/workbenchState'
import type { ConnectionProfile } from '@/shared/connections/connectionProfile'

/** Undefined without a connection, and in a federation session, which has no profile. */
export const findActiveProfile = ({
  connections,
  activeConnectionId,
}: Pick<WorkbenchState, 'connections' | 'activeConnectionId'>): ConnectionProfile | undefined =>
  connections.find(({ id }) => id === activeConnectionId)
