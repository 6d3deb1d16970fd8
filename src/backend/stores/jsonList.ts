import { statSync } from 'node:fs'
import { isRecord } from '@/shared/isRecord'
import { JsonFile, type Reading, toFileText, type UndoLog } from './jsonFile'

/** Drops entries that are no records, such as `null`, left by hand or by another version. */
export const entriesWith =
  <T extends object>(...texts: (keyof T & string)[]) =>
  (entries: unknown[]): T[] =>
    entries.filter(
      (entry): entry is T => isRecord(entry) && texts.every((name) => typeof entry[name] === 'string'),
    )

/** Each record of a list as it stands in the file, with the comma before it, by its id. */
type Texts = ReadonlyMap<string, Buffer>

const toText = (record: object): Buffer => Buffer.from(`,${toFileText([record]).slice(1, -'\n]'.length)}`)

/** A list for changes, which is read again only when something else has written the file. */
class TextList extends JsonFile<Texts> {
  private known: { texts: Texts; version: string } | undefined

  protected override load(): Reading<Texts> {
    const version = this.findVersion()
    if (this.known && this.known.version === version) return { state: 'read', value: this.known.texts }
    const reading = super.load()
    this.known = reading.state === 'read' ? { texts: reading.value, version } : undefined
    return reading
  }

  protected override replace(texts: Texts, before: Reading<Texts>): void {
    this.known = undefined
    super.replace(texts, before)
    this.known = { texts, version: this.findVersion() }
  }

  private findVersion(): string {
    const file = statSync(this.getFilePath(), { bigint: true, throwIfNoEntry: false })
    return file ? [file.ino, file.size, file.mtimeNs, file.ctimeNs].join() : ''
  }
}

/** A JSON file that holds one list of records. To change one costs about the same in a short list and in a long one. */
export class JsonList<T extends { id: string }> extends JsonFile<T[]> {
  private readonly texts: TextList

  constructor(
    name: string,
    private readonly toRecords: (entries: unknown[]) => T[],
  ) {
    const parse = (json: unknown) => (Array.isArray(json) ? toRecords(json) : null)
    super(name, { empty: () => [], parse })
    this.texts = new TextList(name, {
      empty: () => new Map(),
      parse: (json) => {
        const records = parse(json)
        return records && new Map(records.map((record) => [record.id, toText(record)]))
      },
      toText: (texts) => {
        const text = Buffer.concat([...texts.values(), Buffer.from('\n]')])
        text.write('[')
        return text
      },
    })
  }

  get(id: string): T | null {
    return this.find(this.texts.read(), id) ?? null
  }

  /** Replaces the record where it stands, or appends a new one. */
  put(id: string, build: (stored: T | undefined) => T): T {
    return this.texts.revise((texts) => {
      const record = build(this.find(texts, id))
      return [new Map(texts).set(id, toText(record)), record]
    })
  }

  /** As `put` for each input, in one write. Removes a record in whose place `build` returns nothing. */
  putAll<Input extends { id: string }>(
    inputs: readonly Input[],
    build: (input: Input, stored: T | undefined) => T | undefined,
    undoLog?: UndoLog,
  ): void {
    if (inputs.length === 0) return
    const before = this.texts.revise((stored) => {
      const texts = new Map(stored)
      for (const input of inputs) {
        const record = build(input, this.find(texts, input.id))
        if (record) texts.set(input.id, toText(record))
        else texts.delete(input.id)
      }
      return [texts, stored]
    })
    undoLog?.push(() => this.texts.write(before))
  }

  /** Null when there is no such record. */
  change(id: string, change: (stored: T) => T): T | null {
    return this.texts.revise((texts) => {
      const stored = this.find(texts, id)
      if (!stored) return [texts, null]
      const record = change(stored)
      return [new Map(texts).set(id, toText(record)), record]
    })
  }

  /** Returns how many records were removed. */
  remove(ids: readonly string[]): number {
    return this.texts.revise((texts) => {
      const kept = new Map(texts)
      const count = ids.filter((id) => kept.delete(id)).length
      return [count > 0 ? kept : texts, count]
    })
  }

  private find(texts: Texts, id: string): T | undefined {
    const text = texts.get(id)
    return text && this.toRecords([JSON.parse(text.toString('utf8', 1))])[0]
  }
}
