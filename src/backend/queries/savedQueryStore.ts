/*
 * Defines how a saved query is built from input and shortened for lists, and hands both functions
 * to the general store for items of connections, which works on saved-queries.json.
 */
import { ConnectionItemStore } from '@/backend/stores/connectionItemStore'
import { entriesWith, JsonList } from '@/backend/stores/jsonList'
import type { SavedQuery, SavedQueryInput } from '@/shared/queries/savedQuery'

const summarize = ({ id, connectionId, name, kind, createdAt, updatedAt }: SavedQuery) => ({
  id,
  connectionId,
  name,
  kind,
  createdAt,
  updatedAt,
})

export const buildSavedQuery = (
  id: string,
  input: SavedQueryInput,
  stored: SavedQuery | undefined,
  now = new Date().toISOString(),
): SavedQuery => {
  // Without a preferred mode the kind decides, so typed SQL opens as "sql".
  const { connectionId, kind, sql, preferredMode = kind, queryGraphIr } = input
  // A graph with at least one table is kept even for typed SQL. If the graph is to be kept but the
  // input has none, the stored one is used below.
  const keepsGraph =
    preferredMode === 'wizard' || kind === 'wizard' || (queryGraphIr && queryGraphIr.tables.length > 0)
  return {
    id,
    connectionId,
    name: input.name.trim() || 'Untitled Query',
    kind,
    preferredMode,
    sql,
    queryGraphIr: keepsGraph ? (queryGraphIr ?? stored?.queryGraphIr) : undefined,
    createdAt: stored?.createdAt ?? now,
    updatedAt: now,
  }
}

/** The saved queries of all connections. */
export class SavedQueryStore extends ConnectionItemStore<
  SavedQuery,
  ReturnType<typeof summarize>,
  SavedQueryInput
> {
  constructor() {
    const readEntries = entriesWith<SavedQuery>('id', 'connectionId', 'name', 'sql')
    super(new JsonList('saved-queries.json', readEntries), summarize, buildSavedQuery)
  }
}
