/*
 * Finds out which connections and items of a project file are already here. A snapshot of the
 * stores is read first, and the comparisons then work on it without further reads. Connections are
 * matched by id, endpoint or name, in this order, and items by id alone. The report lists the
 * matches and decides nothing about them.
 */
import type { ProjectPayload } from '@/backend/projects/format/projectDocument'
import type { Services } from '@/backend/services'
import type { ConnectionProfile } from '@/shared/connections/connectionProfile'
import { DEFAULT_PORTS, isFileBasedDataSource } from '@/shared/data/dataSourceType'
import type { PortableConnection } from '@/shared/projects/portableConnection'
import type { ConnectionConflictKind, ProjectConflictReport } from '@/shared/projects/projectInspection'
import type { SavedQuery } from '@/shared/queries/savedQuery'
import { trimmed } from '@/shared/storedValues'

type ExistingItem = Pick<SavedQuery, 'id' | 'name' | 'createdAt' | 'updatedAt'>

export type ExistingItems = ReadonlyMap<string, ExistingItem>

export interface ExistingItemsSnapshot {
  /** The most recently used first. */
  connections: ConnectionProfile[]
  savedQueries: ExistingItems
  insights: ExistingItems
  worksheets: ExistingItems
}

export const readExistingLibrarySnapshot = async (services: Services): Promise<ExistingItemsSnapshot> => {
  const connections = await services.connectionStore.list()
  // Queries and insights whose connection is no longer stored are left out, so they can't cause a
  // conflict. Worksheets aren't filtered this way.
  const ids = new Set(connections.map(({ id }) => id))
  const isOwned = ({ connectionId }: { connectionId: string }) => ids.has(connectionId)
  const index = (items: ExistingItem[]) => new Map(items.map((item) => [item.id, item]))
  return {
    connections,
    savedQueries: index((await services.savedQueryStore.summarize()).filter(isOwned)),
    insights: index((await services.insightStore.summarize()).filter(isOwned)),
    worksheets: index(await services.worksheetStore.list()),
  }
}

export const foldName = (name: unknown): string => trimmed(name).toLowerCase()

type Endpoint = Pick<ConnectionProfile, 'type' | 'host' | 'port' | 'database'>

/** Identifies a server's database on any machine. */
const buildServerEndpointKey = ({ type, host, port, database }: Endpoint): string | undefined =>
  isFileBasedDataSource(type) || !foldName(host)
    ? undefined
    : [type, foldName(host), port ?? DEFAULT_PORTS[type], foldName(database)].join('::')

/**
 * An absent port counts as the default of its type, so a connection without one matches another
 * that states it. Where several match, the first in the list is taken, which is the most recently
 * used.
 */
export const findByEndpoint = (
  connection: Endpoint,
  existing: ConnectionProfile[],
): ConnectionProfile | undefined => {
  // File-based connections and those without a host have no key. Without the check below, two of
  // them would match each other, as undefined equals undefined.
  const key = buildServerEndpointKey(connection)
  return key ? existing.find((profile) => buildServerEndpointKey(profile) === key) : undefined
}

/**
 * The order matters: a connection that shares its id with one profile and its name with another is
 * matched to the first of these.
 */
export const findConflict = (
  connection: PortableConnection,
  existing: ConnectionProfile[],
): { kind: ConnectionConflictKind; profile: ConnectionProfile } | undefined => {
  const sameId = existing.find(({ id }) => id === connection.id)
  if (sameId) return { kind: 'id', profile: sameId }
  const sameEndpoint = findByEndpoint(connection, existing)
  if (sameEndpoint) return { kind: 'endpoint', profile: sameEndpoint }
  // A name is compared regardless of the connection's type, ignoring case and the blanks around
  // it.
  const sameName = existing.find(({ name }) => foldName(name) === foldName(connection.name))
  return sameName && { kind: 'name', profile: sameName }
}

export const detectProjectConflicts = (
  payload: ProjectPayload,
  existing: ExistingItemsSnapshot,
): ProjectConflictReport => {
  // Keeps the connections whose strongest match is of this kind, so that each one appears in at
  // most one of the three lists. One that matches by id isn't listed again for its endpoint.
  const matches = (kind: ConnectionConflictKind) =>
    payload.connections.flatMap((connection) => {
      const conflict = findConflict(connection, existing.connections)
      return conflict?.kind === kind
        ? [
            {
              importedId: connection.id,
              existingId: conflict.profile.id,
              existingName: conflict.profile.name,
            },
          ]
        : []
    })
  // Looks for the id in its own collection only, whichever connection the item belongs to.
  const known = (collection: 'savedQueries' | 'insights' | 'worksheets') =>
    payload[collection].flatMap(({ id }) => (existing[collection].has(id) ? id : []))
  const lists = {
    matchingConnectionIds: matches('id').map(({ importedId }) => importedId),
    matchingConnectionEndpoints: matches('endpoint'),
    matchingConnectionNames: matches('name'),
    matchingQueryIds: known('savedQueries'),
    matchingInsightIds: known('insights'),
    matchingWorksheetIds: known('worksheets'),
  }
  return { hasConflicts: Object.values(lists).some(({ length }) => length > 0), ...lists }
}
