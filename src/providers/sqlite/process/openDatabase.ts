import { statSync } from 'node:fs'
import { loadDatabaseSync, type SqliteDatabase } from '@/providers/sqlite/engine'

/** How long a statement waits for a locked file, before it asks others to release it and waits once more. */
const LOCK_WAIT_MS = 500

export const openDatabase = (path: string, readOnly: boolean): SqliteDatabase => {
  const DatabaseSync = loadDatabaseSync()
  if (statSync(path, { throwIfNoEntry: false })?.isDirectory()) {
    throw new Error(`${path} is a folder. Choose the database file in it.`)
  }
  let database: SqliteDatabase | undefined
  try {
    database = new DatabaseSync(path, { readonly: readOnly, fileMustExist: true, timeout: LOCK_WAIT_MS })
    database.pragma('foreign_keys = ON')
    // Opening reads nothing: only this tells whether the file is a database and can be read.
    database.pragma('schema_version')
    return database
  } catch (error) {
    database?.close()
    throw error
  }
}
