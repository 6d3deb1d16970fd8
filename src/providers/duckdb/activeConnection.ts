import type { OpenConnection } from '@/providers/dataSourceProvider'
import type { MemoryDatabase } from './memoryDatabase'

export interface DuckDbActiveConnection extends OpenConnection, MemoryDatabase {
  /** The tables that were copied from the file, in their order. */
  tableNames: readonly string[]
  /** The queries that nobody has cancelled yet, the waiting ones too. */
  wantedQueries: Set<string>
  runningQuery?: string
}
