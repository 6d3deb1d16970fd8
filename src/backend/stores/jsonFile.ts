import { existsSync, readFileSync, renameSync, rmSync, writeFileSync } from 'node:fs'
import { dirname, join, parse } from 'node:path'
import { makeFolder, putInPlace } from '@/desktop/system/durableFolder'
import { readErrorCode } from '@/shared/errorCode'
import { getStorageDir } from './storageDir'

let tellUnreadable = (_path: string): void => {}

/** The listener is called whenever a damaged or locked file is treated as empty. */
export const watchUnreadableFiles = (listener: (path: string) => void): void => {
  tellUnreadable = listener
}

export const reportUnreadable = (path: string): void => tellUnreadable(path)

/** Renames a file that can't be read, so that its content can still be rescued by hand. */
const setAside = (path: string): void => {
  const { dir, name, ext } = parse(path)
  let count = 1
  let kept: string
  do kept = join(dir, `${name}.unreadable-${count++}${ext}`)
  while (existsSync(kept))
  renameSync(path, kept)
  console.warn(`${path} can't be read. It was kept as ${kept}, and a new one begun.`)
}

export const toFileText = (value: unknown): string => JSON.stringify(value, null, 2)

export const replaceJsonFile = (path: string, value: unknown): void =>
  replaceTextFile(path, toFileText(value))

/** A full disk or a crash leaves the old file whole, and a file that can't be read is kept beside the new one. */
const replaceTextFile = (path: string, text: string | Buffer, isUnreadable = false): void => {
  const temporary = `${path}.tmp`
  makeFolder(dirname(path))
  if (isUnreadable && existsSync(temporary)) setAside(temporary)
  try {
    rmSync(temporary, { force: true })
    writeFileSync(temporary, text, { mode: 0o600, flush: true })
    if (isUnreadable) setAside(path)
  } catch (error) {
    rmSync(temporary, { force: true })
    throw error
  }
  try {
    putInPlace(temporary, path)
  } catch {
    // If another program holds the file open, it may refuse to be replaced and still be writable. If writing
    // fails too, the temporary file stays: it may be the only whole one.
    writeFileSync(path, text, { mode: 0o600, flush: true })
    rmSync(temporary)
  }
}

/** For a change of several files: each successful write adds the function that undoes it. */
export type UndoLog = (() => unknown)[]

interface JsonFileContent<T> {
  /** The value for a file that is missing or can't be read. */
  empty: () => T
  /** Null for JSON that isn't this store's. */
  parse: (json: unknown) => T | null
  toText?: (value: T) => string | Buffer
}

export type Reading<T> = { state: 'read'; value: T } | { state: 'missing' } | { state: 'unreadable' }

/**
 * One JSON file of the data directory, read afresh on every call. Every step is synchronous, so that two
 * changes never mix; whoever has something to wait for does so before `update`.
 */
export class JsonFile<T> {
  /** `name`: the path inside the data directory. */
  constructor(
    private readonly name: string,
    private readonly content: JsonFileContent<T>,
  ) {}

  getFilePath(): string {
    return join(getStorageDir(), this.name)
  }

  read(): T {
    return this.valueOf(this.load())
  }

  /** Writes the result of `change`, unless it's the same object as before. */
  update(change: (value: T) => T): void {
    this.revise((value) => [change(value), undefined])
  }

  /** As `update`, for a change that also has something to answer. */
  revise<Answer>(change: (value: T) => [changed: T, answer: Answer]): Answer {
    const reading = this.load()
    const value = this.valueOf(reading)
    const [changed, answer] = change(value)
    if (changed !== value) this.replace(changed, reading)
    return answer
  }

  write(value: T): void {
    this.replace(value, this.load())
  }

  protected replace(value: T, before: Reading<T>): void {
    const { toText = toFileText } = this.content
    replaceTextFile(this.getFilePath(), toText(value), before.state === 'unreadable')
  }

  private valueOf(reading: Reading<T>): T {
    if (reading.state === 'unreadable') reportUnreadable(this.getFilePath())
    return reading.state === 'read' ? reading.value : this.content.empty()
  }

  protected load(): Reading<T> {
    try {
      const value = this.content.parse(JSON.parse(readFileSync(this.getFilePath(), 'utf8')))
      return value === null ? { state: 'unreadable' } : { state: 'read', value }
    } catch (error) {
      return { state: readErrorCode(error) === 'ENOENT' ? 'missing' : 'unreadable' }
    }
  }
}
