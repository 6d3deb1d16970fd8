import { once } from 'node:events'
import { rm, stat } from 'node:fs/promises'
import { join } from 'node:path'
import { Worker } from 'node:worker_threads'
import { formatSqlStringLiteral } from '@/shared/sql/literals'
import { quoteIdent } from '@/shared/sql/quoting'
import { loadTables } from './loadTables'
import type { MemoryDatabase } from './memoryDatabase'
import { type CopiedTable, LongReadError } from './sourceTable'
import { type CopiedFileKind, TABLE_READERS } from './tableReaders'

export interface CopyTask {
  kind: CopiedFileKind
  path: string
  /** Where the worker leaves the tables. */
  databasePath: string
}

/** A file up to this size is read in a moment, quicker than a worker starts, unless it unpacks to a long text. */
const QUICK_BYTES = 300_000
const QUICK_CHARACTERS = 1_000_000

const runWorker = async (task: CopyTask): Promise<CopiedTable[]> => {
  // The build puts the worker beside the program, whose other parts lie in a folder.
  const worker = new Worker(new URL('../copyWorker.js', import.meta.url), { workerData: task })
  const [tables]: CopiedTable[][] = await once(worker, 'message').catch((error) => {
    if (error.code !== 'ERR_WORKER_OUT_OF_MEMORY') throw error
    throw new Error('The file holds more than fits into memory.', { cause: error })
  })
  return tables ?? []
}

/**
 * Copies the tables of a file. Reading a large one takes seconds in which nothing else
 * could run, so a worker does it; it hands the tables over in a file, since a database in memory belongs to its thread.
 */
export const copyTables = async (
  kind: CopiedFileKind,
  path: string,
  { connection, folder }: MemoryDatabase,
): Promise<CopiedTable[]> => {
  if ((await stat(path)).size <= QUICK_BYTES) {
    const readTables = await TABLE_READERS[kind]()
    try {
      return await loadTables(connection, readTables(path, QUICK_CHARACTERS))
    } catch (error) {
      if (!(error instanceof LongReadError)) throw error
    }
  }
  const databasePath = join(folder, 'tables.duckdb')
  const tables = await runWorker({ kind, path, databasePath })
  await connection.run(`ATTACH ${formatSqlStringLiteral(databasePath, 'duckdb')} AS copied (READ_ONLY)`)
  for (const { name } of tables) {
    const table = quoteIdent(name, 'duckdb')
    await connection.run(`CREATE OR REPLACE TABLE ${table} AS SELECT * FROM copied.main.${table}`)
  }
  await connection.run('DETACH copied')
  await rm(databasePath)
  return tables
}
