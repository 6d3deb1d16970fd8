import { basename } from 'node:path'
import type { DuckDBConnection } from '@duckdb/node-api'
import { sanitizeSqlIdentifier } from '@/providers/common/sanitizeSqlIdentifier'
import { extractErrorMessage } from '@/shared/errorMessage'
import { formatSqlStringLiteral } from '@/shared/sql/literals'
import { quoteIdent } from '@/shared/sql/quoting'

/** The engine would take these characters for a pattern that other files match too. */
const escapePattern = (path: string): string => path.replace(/[[*?]/g, '[$&]')

/** The engine goes on with a page of settings that nobody can change here. */
const explainCsvError = (error: unknown): Error => {
  const message = extractErrorMessage(error)
  if (/not utf-8 encoded/i.test(message)) {
    return new Error('The file isn\'t stored as UTF-8. Save it as "CSV UTF-8", then open that one.')
  }
  if (/error when sniffing/i.test(message)) {
    return new Error('No table was found in the file. It is damaged or holds no comma-separated values.')
  }
  return new Error(message.split(/\n\s*(?:\n|Possible)/, 1).join(), { cause: error })
}

/** The whole file becomes one table of its name. Folders called "year=2024" would add columns of their own. */
export const copyCsv = async (path: string, connection: DuckDBConnection): Promise<string[]> => {
  const tableName = sanitizeSqlIdentifier(basename(path))
  const source = formatSqlStringLiteral(escapePattern(path), 'duckdb')
  await connection
    .run(
      `CREATE OR REPLACE TABLE ${quoteIdent(tableName, 'duckdb')} AS SELECT * FROM read_csv_auto(${source}, header=true, auto_detect=true, hive_partitioning=false)`,
    )
    .catch((error) => {
      throw explainCsvError(error)
    })
  return [tableName]
}
