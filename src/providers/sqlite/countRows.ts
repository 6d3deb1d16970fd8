import type { CatalogTable } from '@/shared/data/schemaCatalog'
import type { SqliteConnection } from './sqliteConnection'

/** One catalog spends no longer than this on counting. */
const COUNTING_MS = 2000

/** Tables and views that weren't reached in time, or can't be read, are absent. */
export const countRows = async (
  connection: SqliteConnection,
  tables: readonly CatalogTable[],
  views: readonly CatalogTable[],
): Promise<Map<string, number>> => {
  const counts = new Map<string, number>()
  const signal = AbortSignal.timeout(COUNTING_MS)
  const count = async (names: readonly string[]): Promise<void> => {
    const found = await connection.read('countRows', [names], signal)
    for (const [index, count] of found.entries()) if (count !== null) counts.set(names[index] ?? '', count)
    if (found.length < names.length) await count(names.slice(found.length))
  }
  try {
    await count(tables.map(({ name }) => name))
    // A database in memory has no readers, so an endless view could only be stopped by ending the database.
    if (connection.readers) for (const { name } of views) await count([name])
  } catch {
    // The catalog is whole without them.
  }
  return counts
}
