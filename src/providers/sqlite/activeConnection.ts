import type { Turns } from '@/providers/common/turns'
import type { OpenConnection } from '@/providers/dataSourceProvider'
import type { RowCounting } from './countRows'
import type { SqliteDatabase } from './engine'

export interface SqliteActiveConnection extends OpenConnection {
  path: string
  db: SqliteDatabase
  /** Between the rows of a result the engine lets others read, but neither write nor close. */
  turns: Turns
  /** Reads the file beside this connection, and must stop where this one writes. */
  counting?: RowCounting
}
