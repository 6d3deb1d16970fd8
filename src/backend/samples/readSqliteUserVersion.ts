/*
 * Reads the version number stored in a SQLite file's header; a database never given one also reads
 * as 0.
 */
import { existsSync } from 'node:fs'
import { loadDatabaseSync, type SqliteDatabase } from '@/providers/sqlite/engine'

/** 0 for a file that is missing or can't be read. */
export const readSqliteUserVersion = (path: string): number => {
  if (!existsSync(path)) return 0
  let database: SqliteDatabase | undefined
  try {
    const DatabaseSync = loadDatabaseSync()
    database = new DatabaseSync(path, { fileMustExist: true })
    return Number(database.pragma('user_version', { simple: true }))
  } catch {
    return 0
  } finally {
    // Runs after a failed read too; `?.` covers a failed open.
    database?.close()
  }
}
