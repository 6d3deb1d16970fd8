import Database from 'better-sqlite3'
import { extractErrorMessage } from '@/shared/errorMessage'

export type SqliteDatabase = Database.Database
export type SqliteStatement<Values extends unknown[], Row> = Database.Statement<Values, Row>

let cachedDatabaseSync: typeof Database | undefined

/** The engine is a native library; whether it fits this machine shows only when it is first used. */
export const loadDatabaseSync = (): typeof Database => {
  if (cachedDatabaseSync) return cachedDatabaseSync
  try {
    new Database(':memory:').close()
  } catch (error) {
    throw new Error(
      'The built-in SQLite engine is not available in this runtime. Run "npm rebuild better-sqlite3" in ' +
        `the program's folder, then start it again. (${extractErrorMessage(error)})`,
    )
  }
  cachedDatabaseSync = Database
  return Database
}
