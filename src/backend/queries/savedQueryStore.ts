import { randomUUID } from 'node:crypto'
import { ConnectionItemStore } from '@/backend/stores/connectionItemStore'
import { entriesWith, JsonList } from '@/backend/stores/jsonList'
import { countDownFromNow } from '@/backend/stores/newestFirst'
import type { SavedQuery, SavedQueryInput } from '@/shared/queries/savedQuery'

const summarize = ({ id, connectionId, name, kind, createdAt, updatedAt }: SavedQuery) => ({
  id,
  connectionId,
  name,
  kind,
  createdAt,
  updatedAt,
})

/** The saved queries of all connections. */
export class SavedQueryStore extends ConnectionItemStore<SavedQuery, ReturnType<typeof summarize>> {
  constructor() {
    super(new JsonList('saved-queries.json', entriesWith('id', 'connectionId', 'name', 'sql')), summarize)
  }

  /** Creates a query, under the given id if there is one, or replaces the one with that id. */
  save(input: SavedQueryInput): SavedQuery {
    const id = input.id || randomUUID()
    return this.items.put(id, (stored) => buildSavedQuery(id, input, stored))
  }

  /** They are listed in the order given. */
  saveAll(inputs: readonly (SavedQueryInput & { id: string })[]): void {
    const nextTime = countDownFromNow()
    this.items.putAll(inputs, (input, stored) => buildSavedQuery(input.id, input, stored, nextTime()))
  }
}

export const buildSavedQuery = (
  id: string,
  input: SavedQueryInput,
  stored: SavedQuery | undefined,
  now = new Date().toISOString(),
): SavedQuery => {
  const { connectionId, kind, sql, preferredMode = kind, queryGraphIr } = input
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
