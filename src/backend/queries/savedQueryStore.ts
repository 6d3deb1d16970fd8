import { randomUUID } from 'node:crypto'
import { JsonList } from '@/backend/stores/jsonList'
import { newestFirst } from '@/backend/stores/newestFirst'
import type { SavedQuery, SavedQueryInput } from '@/shared/queries/savedQuery'

/** The saved queries of all connections. */
export class SavedQueryStore {
  private readonly queries = new JsonList<SavedQuery>('saved-queries.json')

  /** The most recently saved first. */
  list(connectionId: string): SavedQuery[] {
    const ofConnection = this.queries.read().filter((query) => query.connectionId === connectionId)
    return newestFirst(ofConnection, ({ updatedAt }) => updatedAt)
  }

  get(id: string): SavedQuery | null {
    return this.queries.get(id)
  }

  /** Creates a query, under the given id if there is one, or replaces the one with that id. */
  save(input: SavedQueryInput): SavedQuery {
    const id = input.id || randomUUID()
    return this.queries.put(id, (stored) => buildSavedQuery(id, input, stored))
  }

  /** Null for a blank name and for an unknown id. */
  rename(id: string, name: string): SavedQuery | null {
    const newName = name.trim()
    if (!newName) return null
    const updatedAt = new Date().toISOString()
    return this.queries.change(id, (query) => ({ ...query, name: newName, updatedAt }))
  }

  delete(id: string): boolean {
    return this.queries.remove((query) => query.id === id) > 0
  }

  /** Answers how many queries went. */
  deleteByConnection(connectionId: string): number {
    return this.queries.remove((query) => query.connectionId === connectionId)
  }
}

function buildSavedQuery(id: string, input: SavedQueryInput, stored: SavedQuery | undefined): SavedQuery {
  const { connectionId, kind, sql, preferredMode = kind, queryGraphIr } = input
  const keepsGraph =
    preferredMode === 'wizard' || kind === 'wizard' || (queryGraphIr && queryGraphIr.tables.length > 0)
  const now = new Date().toISOString()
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
