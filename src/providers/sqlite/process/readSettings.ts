import type { SqliteDatabase } from '@/providers/sqlite/engine'

/** What the session checks and allows. Other settings belong to the file, or only make the engine faster. */
const SETTINGS = [
  'foreign_keys',
  'ignore_check_constraints',
  'recursive_triggers',
  'writable_schema',
  'query_only',
]

/** As `PRAGMA` takes them. */
export const readSettings = (database: SqliteDatabase): string[] =>
  SETTINGS.map((name) => `${name} = ${database.pragma(name, { simple: true })}`)
