import { closeSync, existsSync, openSync, readSync, renameSync, rmSync } from 'node:fs'
import { loadDatabaseSync, type SqliteDatabase } from '@/providers/sqlite/engine'
import { readErrorCode } from '@/shared/errorCode'

export type SeedRow = Record<string, string | number | null>

/** Fills an empty database, parents first, with the same rows each time. */
export type SeedDatabase = (database: SqliteDatabase) => void

const withDatabase = <T>(path: string, work: (database: SqliteDatabase) => T): T => {
  const DatabaseSync = loadDatabaseSync()
  // Not read-only, even to read: it may have to roll back what a killed program left half written.
  const database = new DatabaseSync(path)
  try {
    return work(database)
  } finally {
    database.close()
  }
}

export const isDamagedDatabase = (error: unknown): boolean =>
  /^SQLITE_(NOTADB|CORRUPT)/.test(readErrorCode(error))

/** `seedSqliteAtomic` writes twice: the rows, then the version. The file's header counts all writes. */
const SEEDING_WRITES = 2

const isAsSeeded = (path: string): boolean => {
  const header = Buffer.alloc(28)
  const file = openSync(path, 'r')
  try {
    readSync(file, header)
  } finally {
    closeSync(file)
  }
  return header.readUInt32BE(24) === SEEDING_WRITES
}

/** An older file is replaced only if the user has changed nothing in it. */
export const isDueForSeeding = (path: string, schemaVersion: number): boolean => {
  const version = readSqliteUserVersion(path)
  return version === 0 || (version < schemaVersion && isAsSeeded(path))
}

/** The engine would apply an old file's journal to the new file. */
const removeJournals = (path: string): void => {
  for (const suffix of ['-wal', '-shm', '-journal']) rmSync(path + suffix, { force: true })
}

export const removeDatabase = (path: string): void => {
  rmSync(path, { force: true })
  removeJournals(path)
}

/** 0 for a file that is missing or damaged. One that is merely locked holds the user's work, and fails. */
export const readSqliteUserVersion = (path: string): number => {
  if (!existsSync(path)) return 0
  try {
    return withDatabase(path, (database) => Number(database.pragma('user_version', { simple: true })))
  } catch (error) {
    if (isDamagedDatabase(error)) return 0
    throw error
  }
}

/** Afterwards the path holds the complete new database, or what it held before. */
export const seedSqliteAtomic = (path: string, seed: SeedDatabase, schemaVersion: number): void => {
  const temporary = `${path}.${process.pid}.${Date.now()}.tmp`
  try {
    withDatabase(temporary, (database) => {
      // A failure discards the file, so it needs no journal on disk.
      database.exec('PRAGMA journal_mode = MEMORY; PRAGMA synchronous = OFF; PRAGMA foreign_keys = ON')
      database.transaction(seed)(database)
      database.pragma(`user_version = ${schemaVersion}`)
    })
    removeJournals(path)
    renameSync(temporary, path)
  } finally {
    removeDatabase(temporary)
  }
}

/** Undefined when there are no rows to be had, for whatever reason. */
export const readTableRowsSafe = (path: string, sql: string): SeedRow[] | undefined => {
  if (!existsSync(path)) return undefined
  try {
    const rows = withDatabase(path, (database) => database.prepare<[], SeedRow>(sql).all())
    return rows.length > 0 ? rows : undefined
  } catch {
    return undefined
  }
}

/** The rows as the sample's own database has them, made anew in memory. */
export const readSeededRows = (seed: SeedDatabase, sql: string): SeedRow[] =>
  withDatabase(':memory:', (database) => {
    seed(database)
    return database.prepare<[], SeedRow>(sql).all()
  })
