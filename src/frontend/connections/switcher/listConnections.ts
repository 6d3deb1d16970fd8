/*
 * Picks the connections whose name, type, database or host contains the typed text and sorts them
 * for display.
 */
import type { ConnectionProfile } from '@/shared/connections/connectionProfile'

const matches = ({ name, type, database = '', host = '' }: ConnectionProfile, query: string) =>
  [name, type, database, host].some((text) => text.toLowerCase().includes(query))

/**
 * Date.parse gives NaN for a missing or unreadable date; as 0 it sorts below a later one.
 */
const lastUse = ({ lastConnectedAt }: ConnectionProfile) => Date.parse(lastConnectedAt ?? '') || 0

/** Those that the filter lets through: the active one, then the latest used, then by name. */
export const listConnections = (
  connections: readonly ConnectionProfile[],
  activeConnectionId: string | null,
  filter: string,
): ConnectionProfile[] => {
  const query = filter.trim().toLowerCase()
  const isActive = ({ id }: ConnectionProfile) => Number(id === activeConnectionId)
  // The filter makes a new array, so sorting it leaves the caller's list alone.
  return connections
    .filter((connection) => matches(connection, query))
    .sort((a, b) => isActive(b) - isActive(a) || lastUse(b) - lastUse(a) || a.name.localeCompare(b.name))
}
