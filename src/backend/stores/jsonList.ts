import { isRecord } from '@/shared/isRecord'
import { JsonFile, type UndoLog } from './jsonFile'

/** Drops entries that are no records, such as `null`, left by hand or by another version. */
export const entriesWith =
  <T extends object>(...texts: (keyof T & string)[]) =>
  (entries: unknown[]): T[] =>
    entries.filter(
      (entry): entry is T => isRecord(entry) && texts.every((name) => typeof entry[name] === 'string'),
    )

/** A JSON file that holds one list of records. */
export class JsonList<T extends { id: string }> extends JsonFile<T[]> {
  constructor(name: string, toRecords: (entries: unknown[]) => T[]) {
    super(name, {
      empty: () => [],
      parse: (json) => (Array.isArray(json) ? toRecords(json) : null),
    })
  }

  get(id: string): T | null {
    return this.read().find((record) => record.id === id) ?? null
  }

  /** Replaces the record where it stands, or appends a new one. */
  put(id: string, build: (stored: T | undefined) => T): T {
    return this.revise((records) => {
      const index = records.findIndex((record) => record.id === id)
      const record = build(records[index])
      return [index < 0 ? [...records, record] : records.with(index, record), record]
    })
  }

  /** As `put` for each input, in one write. */
  putAll<Input extends { id: string }>(
    inputs: readonly Input[],
    build: (input: Input, stored: T | undefined) => T,
    undoLog?: UndoLog,
  ): void {
    if (inputs.length === 0) return
    const before = this.revise((stored) => {
      const records = new Map(stored.map((record) => [record.id, record]))
      for (const input of inputs) records.set(input.id, build(input, records.get(input.id)))
      return [[...records.values()], stored]
    })
    undoLog?.push(() => this.write(before))
  }

  /** Null when there is no such record. */
  change(id: string, change: (stored: T) => T): T | null {
    return this.revise((records) => {
      const index = records.findIndex((record) => record.id === id)
      const stored = records[index]
      if (!stored) return [records, null]
      const record = change(stored)
      return [records.with(index, record), record]
    })
  }

  /** Returns how many records were removed. */
  remove(isGone: (record: T) => boolean): number {
    return this.revise((records) => {
      const kept = records.filter((record) => !isGone(record))
      const count = records.length - kept.length
      return [count > 0 ? kept : records, count]
    })
  }
}
