import { sanitizeSqlIdentifier } from '@/providers/common/sanitizeSqlIdentifier'
import { disambiguateColumnNames } from '@/shared/data/disambiguateColumnNames'
import { type LoaderConnection, loadRowsIntoDuckDbTable } from './loadRowsIntoDuckDbTable'
import type { SourceTable } from './sourceTable'

/** Answers the names of the tables that were made. Different sheets can clean up to the same name. */
export const loadTables = async (
  connection: LoaderConnection,
  tables: AsyncIterable<SourceTable>,
): Promise<string[]> => {
  const names: string[] = []
  for await (const { name, columnNames, rows } of tables) {
    const candidates = [...names, sanitizeSqlIdentifier(name)]
    const tableName =
      disambiguateColumnNames(candidates, (candidate) => candidate.toLowerCase()).at(-1) ?? name
    await loadRowsIntoDuckDbTable(connection, tableName, columnNames, rows)
    names.push(tableName)
  }
  return names
}
