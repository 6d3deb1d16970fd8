import type { OpenConnection } from '@/providers/dataSourceProvider'
import type { RowCounting } from './countRows'
import type { SqliteDatabase } from './engine'

export interface SqliteActiveConnection extends OpenConnection {
  path: string
  db: SqliteDatabase
  /** Reads the file beside this connection, and must stop where this one writes. */
  counting?: RowCounting
}
