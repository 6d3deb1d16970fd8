/*
 * Loads tables one after another into one connection and gathers what was made. The next table is
 * requested from the source only after the previous one is loaded, and an error ends the whole
 * run.
 */
import { sanitizeSqlIdentifier } from '@/providers/common/sanitizeSqlIdentifier'
import { disambiguateColumnNames } from '@/shared/data/disambiguateColumnNames'
import { type LoaderConnection, loadRowsIntoDuckDbTable } from './loadRowsIntoDuckDbTable'
import type { CopiedTable, SourceTable } from './sourceTable'

/** Returns the tables that were made. Different sheets can clean up to the same name. */
export const loadTables = async (
  connection: LoaderConnection,
  tables: AsyncIterable<SourceTable>,
): Promise<CopiedTable[]> => {
  const made: CopiedTable[] = []
  for await (const { name, columnNames, rows, sourceColumns, passedOver = [], oddWords = [] } of tables) {
    // The new name stands last, behind those already taken, so the last result is the one to use.
    // With "Sales" made, "sales" gets another name; otherwise creating it would replace the first
    // table.
    const candidates = [...made.map((table) => table.name), sanitizeSqlIdentifier(name)]
    const tableName =
      disambiguateColumnNames(candidates, (candidate) => candidate.toLowerCase()).at(-1) ?? name
    await loadRowsIntoDuckDbTable(connection, tableName, columnNames, rows, { sourceColumns })
    made.push({ name: tableName, passedOver, oddWords })
  }
  return made
}
