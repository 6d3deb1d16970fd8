import { randomUUID } from 'node:crypto'
import { measurePortable } from '@/backend/projects/format/measurePortable'
import { encodeJson } from '@/backend/worksheets/readWritten'
import { type Written, writePieces } from '@/shared/writtenJson'
import type { JsonList } from './jsonList'
import { countDownFromNow, newestFirst } from './newestFirst'

interface ConnectionItem {
  id: string
  connectionId: string
  name: string
  updatedAt: string
}

/** An imported item's time, and what stood in its place. */
interface Replaced<T> {
  id: string
  importedAt: string
  before: T | undefined
}

/**
 * What the user saves in a connection and what goes with it, such as queries. One file holds it for all. `Summary` is
 * an item without its bulk, `Input` what a save is given.
 */
export class ConnectionItemStore<T extends ConnectionItem, Summary, Input extends { id?: string }> {
  constructor(
    protected readonly items: JsonList<T>,
    private readonly summaryOf: (item: T) => Summary,
    private readonly build: (id: string, input: Input, stored: T | undefined, now?: string) => T,
  ) {}

  getFilePath(): string {
    return this.items.getFilePath()
  }

  /** The most recently saved first. */
  list(connectionId: string): T[] {
    const ofConnection = this.items.read().filter((item) => item.connectionId === connectionId)
    return newestFirst(ofConnection, ({ updatedAt }) => updatedAt)
  }

  /** Those of every connection, in the same order. */
  listAll(): T[] {
    return newestFirst(this.items.read(), ({ updatedAt }) => updatedAt)
  }

  /** Those of several connections, one after the other, for `writtenList` and `readPieces`. */
  listWritten(connectionIds: readonly string[]): Written<T[]> {
    const all = this.listAll()
    const listed = connectionIds.flatMap((id) => all.filter((item) => item.connectionId === id))
    return Array.from(writePieces(listed), (piece) => new TextEncoder().encode(piece))
  }

  /** Without a connection, those of all. `portableBytes` is what an item adds to a project file. */
  summarize(connectionId?: string): (Summary & { portableBytes: number })[] {
    const listed = connectionId === undefined ? this.listAll() : this.list(connectionId)
    return listed.map((item) => ({ ...this.summaryOf(item), portableBytes: measurePortable(item) }))
  }

  /** Creates an item, under the given id if there is one, or replaces the one with that id. */
  save(input: Input): T {
    const id = input.id || randomUUID()
    return this.items.put(id, (stored) => this.build(id, input, stored))
  }

  /** They are listed in the order given. */
  saveAll(inputs: readonly (Input & { id: string })[]): void {
    const nextTime = countDownFromNow()
    this.items.putAll(inputs, (input, stored) => this.build(input.id, input, stored, nextTime()))
  }

  /** Stores the items as they are, with their own times. Returns what `takeBack` needs. */
  importAll(items: readonly T[]): Written<Replaced<T>[]> {
    const replaced: Replaced<T>[] = []
    this.items.putAll(items, (item, before) => {
      replaced.push({ id: item.id, importedAt: item.updatedAt, before })
      return item
    })
    return [encodeJson(replaced)]
  }

  /** Undoes an import, except for items that were changed since. */
  takeBack(replaced: readonly Replaced<T>[]): void {
    this.items.putAll(replaced, ({ importedAt, before }, stored) =>
      stored?.updatedAt === importedAt ? before : stored,
    )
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
