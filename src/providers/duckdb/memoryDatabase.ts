import { rmSync } from 'node:fs'
import { mkdtemp, rm } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { type DuckDBConnection, DuckDBInstance } from '@duckdb/node-api'
import { Turns } from '@/providers/common/turns'
import { quoteIdent } from '@/shared/sql/quoting'

const folders = new Set<string>()

const removeAll = (): void => {
  for (const folder of folders) rmSync(folder, { recursive: true, force: true })
}

/** A folder that no other user can read. It is gone when the program ends, at the latest. */
const makePrivateFolder = async (): Promise<string> => {
  const folder = await mkdtemp(join(tmpdir(), `tessarel-data-${process.pid}-`))
  if (folders.size === 0) process.once('exit', removeAll)
  folders.add(folder)
  return folder
}

const removePrivateFolder = async (folder: string): Promise<void> => {
  await rm(folder, { recursive: true, force: true, maxRetries: 5 })
  folders.delete(folder)
  if (folders.size === 0) process.removeListener('exit', removeAll)
}

/** How often a run is told to stop: between two statements there is nothing to stop yet. */
const INTERRUPT_MS = 20

/** Stops whatever the connection runs, until the returned function is called. */
export const keepInterrupting = (connection: DuckDBConnection): (() => void) => {
  const interrupting = setInterval(() => connection.interrupt(), INTERRUPT_MS)
  connection.interrupt()
  return () => clearInterval(interrupting)
}

/** One connection to a database in memory, with its own transaction. */
export interface MemorySession {
  connection: DuckDBConnection
  /** The connection does one thing at a time. A second call would block a thread of the program. */
  takeTurn: Turns['take']
  /** Ends what runs. */
  close(): Promise<void>
}

export interface MemoryDatabase extends MemorySession {
  instance: DuckDBInstance
  /** For files that this database needs while it is open. */
  folder: string
}

export const openSession = async (instance: DuckDBInstance): Promise<MemorySession> => {
  const connection = await instance.connect()
  const turns = new Turns()
  return {
    connection,
    takeTurn: (work, signal) => turns.take(work, signal),
    close: async () => {
      const endInterrupting = keepInterrupting(connection)
      await turns.close()
      endInterrupting()
      connection.closeSync()
    },
  }
}

/**
 * A database that is closed frees its memory in our own thread, and nobody else gets an answer meanwhile. What was
 * dropped before is freed by the engine's threads, as soon as another database opens.
 */
const emptyDatabase = async (instance: DuckDBInstance): Promise<void> => {
  const connection = await instance.connect()
  const tables = await connection.runAndReadAll(
    'SELECT schema_name, table_name FROM duckdb_tables() WHERE database_name = current_database()',
  )
  for (const names of tables.getRows()) {
    await connection.run(`DROP TABLE ${names.map((name) => quoteIdent(String(name), 'duckdb')).join('.')}`)
  }
  connection.closeSync()
  const another = await DuckDBInstance.create(':memory:')
  another.closeSync()
}

export const openMemoryDatabase = async (limits?: {
  max_memory: string
  threads: string
}): Promise<MemoryDatabase> => {
  const folder = await makePrivateFolder()
  const instance = await DuckDBInstance.create(':memory:', {
    // What doesn't fit into memory goes here; by default it would be the folder in which the program was started.
    temp_directory: join(folder, 'overflow'),
    autoinstall_known_extensions: 'false',
    // Lets dates be searched and cut like texts, as in the other engines.
    old_implicit_casting: 'true',
    ...limits,
  })
  const session = await openSession(instance)
  return {
    ...session,
    instance,
    folder,
    close: async () => {
      await session.close()
      await emptyDatabase(instance)
      instance.closeSync()
      await removePrivateFolder(folder)
    },
  }
}

/** From here on no statement reaches a file or the network: the source must stay as it is. */
export const shutOffFiles = async ({ connection }: MemoryDatabase): Promise<void> => {
  await connection.run('SET enable_external_access = false')
  // Even a SELECT can change a setting, such as that of a log file, whose refusal then ends the program.
  await connection.run('SET lock_configuration = true')
}
