import type { UndoLog } from './jsonFile'
import type { JsonList } from './jsonList'
import { newestFirst } from './newestFirst'

interface ConnectionItem {
  id: string
  connectionId: string
  name: string
  updatedAt: string
}

/** What the user saves in a connection and what goes with it, such as queries. One file holds it for all. */
export class ConnectionItemStore<T extends ConnectionItem> {
  constructor(protected readonly items: JsonList<T>) {}

  /** The most recently saved first. */
  list(connectionId: string): T[] {
    const ofConnection = this.items.read().filter((item) => item.connectionId === connectionId)
    return newestFirst(ofConnection, ({ updatedAt }) => updatedAt)
  }

  /** Those of every connection, in the same order. */
  listAll(): T[] {
    return newestFirst(this.items.read(), ({ updatedAt }) => updatedAt)
  }

  /** Stores the items as they are, with their own times. */
  importAll(items: readonly T[], undoLog: UndoLog): void {
    this.items.putAll(items, (item) => item, undoLog)
  }

  get(id: string): T | null {
    return this.items.get(id)
  }

  /** Null for a blank name and for an unknown id. */
  rename(id: string, name: string): T | null {
    const newName = name.trim()
    if (!newName) return null
    const updatedAt = new Date().toISOString()
    return this.items.change(id, (item) => ({ ...item, name: newName, updatedAt }))
  }

  /** Deletes all in one write. Returns whether any of them existed. */
  delete(...ids: string[]): boolean {
    return this.items.remove(ids) > 0
  }

  /** Returns how many items were deleted. */
  deleteByConnection(connectionId: string): number {
    return this.items.remove(this.list(connectionId).map(({ id }) => id))
  }
}
