import { useWorkbenchStore } from '@/frontend/state/workbench/workbenchStore'
import type { ConnectionProfile } from '@/shared/connections/connectionProfile'
import { requiresServerCredentials } from '@/shared/connections/requiresServerCredentials'

/** Whether there is something to sign in to. A server that wants no password is open all the same. */
export const useLacksCredentials = (connection: ConnectionProfile): boolean =>
  useWorkbenchStore(({ activeConnectionId, catalog }) => {
    const isLive = activeConnectionId === connection.id && catalog !== null
    return !isLive && requiresServerCredentials(connection)
  })
