import { spawn } from 'node:child_process'
import { createRequire } from 'node:module'
import { createInterface } from 'node:readline'
import type { SqliteActiveConnection } from './activeConnection'
import type { SqliteDatabase } from './engine'
import { type Countable, countQuickly } from './quickCounts'

/** One catalog spends no longer than this on counting. */
const COUNTING_MS = 2000

/** The tables of a file up to this size are counted in a moment. */
const SMALL_FILE_BYTES = 10_000_000

export interface RowCounting {
  /** Tables and views that weren't reached, or can't be read, are absent. */
  counts: Promise<Map<string, number>>
  stop(): void
}

/** Tables come first. It runs where nothing of this module exists, so it may use nothing of it. */
const countEach = (database: SqliteDatabase, report: (name: string, count: number) => void): void => {
  const names = database
    .prepare<[], string>(
      "SELECT name FROM sqlite_master WHERE type IN ('table', 'view') AND name NOT LIKE 'sqlite_%' ORDER BY type, name",
    )
    .pluck()
    .all()
  for (const name of names) {
    let count: number | undefined
    try {
      const sql = `SELECT COUNT(*) FROM "${name.replaceAll('"', '""')}"`
      count = database.prepare<[], number>(sql).pluck().get()
    } catch {
      // A view of a table that is gone.
    }
    if (count !== undefined) report(name, count)
  }
}

const COUNTER = `
const [enginePath, databasePath] = process.argv.slice(1)
const database = new (require(enginePath))(databasePath, { readonly: true, timeout: 0 })
const print = (...values) => require('node:fs').writeSync(1, JSON.stringify(values) + '\\n')
print()
;(${countEach})(database, print)
`

/** The engine can't be interrupted, so a process of its own counts, which can be ended at any time. */
const countInFile = (databasePath: string, known: Map<string, number>): RowCounting => {
  const enginePath = createRequire(import.meta.url).resolve('better-sqlite3')
  const counter = spawn(process.execPath, ['-e', COUNTER, '--', enginePath, databasePath], {
    stdio: ['ignore', 'pipe', 'ignore'],
    windowsHide: true,
  })
  const stop = () => {
    counter.kill('SIGKILL')
  }
  // Without counts the catalog is still whole.
  counter.on('error', () => {})
  process.once('exit', stop)

  const readCounts = async (): Promise<Map<string, number>> => {
    const counts = new Map(known)
    let deadline: NodeJS.Timeout | undefined
    for await (const line of createInterface({ input: counter.stdout })) {
      const [name, count]: [string?, number?] = JSON.parse(line)
      if (name === undefined || count === undefined) deadline = setTimeout(stop, COUNTING_MS)
      else counts.set(name, count)
    }
    clearTimeout(deadline)
    process.removeListener('exit', stop)
    return counts
  }
  return { counts: readCounts(), stop }
}

/** Starting a process takes longer than opening a small file, so it starts only for what may take long. */
export const countRows = async (
  connection: SqliteActiveConnection,
  /** None for a database in memory, which no other process reaches. */
  bytes: number | undefined,
  objects: Countable,
): Promise<Map<string, number>> => {
  let known = new Map<string, number>()
  if (bytes === undefined || bytes <= SMALL_FILE_BYTES) {
    const { counts, isComplete } = await countQuickly(connection.db, objects)
    if (isComplete || bytes === undefined || !connection.db.open) return counts
    known = counts
  }
  connection.counting?.stop()
  connection.counting = countInFile(connection.path, known)
  return connection.counting.counts
}
