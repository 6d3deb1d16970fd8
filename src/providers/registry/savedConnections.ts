import type { ConnectionProfile } from '@/shared/connections/connectionProfile'
import type { ConnectionSecrets } from '@/shared/connections/connectionSecrets'

/** What the registry needs of the place where connections are saved. */
export interface SavedConnections {
  get(connectionId: string): Promise<ConnectionProfile | null>
  getSecrets(connectionId: string): Promise<ConnectionSecrets>
  touchLastConnected(connectionId: string): Promise<void>
}
