import { rm } from 'node:fs/promises'
import { basename, join } from 'node:path'
import type { DuckDBConnection } from '@duckdb/node-api'
import { sanitizeSqlIdentifier } from '@/providers/common/sanitizeSqlIdentifier'
import type { MemoryDatabase } from '@/providers/duckdb/memoryDatabase'
import { extractErrorMessage } from '@/shared/errorMessage'
import { formatSqlStringLiteral } from '@/shared/sql/literals'
import { quoteIdent } from '@/shared/sql/quoting'
import { convertToUtf8 } from './convertToUtf8'

/** The engine would take these characters for a pattern that other files match too. */
const escapePattern = (path: string): string => path.replace(/[[*?]/g, '[$&]')

/** The engine goes on with a page of settings that nobody can change here. */
const explainCsvError = (error: unknown): Error => {
  const message = extractErrorMessage(error)
  if (/error when sniffing/i.test(message)) {
    return new Error('No table was found in the file. It is damaged or holds no comma-separated values.')
  }
  return new Error(message.split(/\n\s*(?:\n|Possible)/, 1).join(), { cause: error })
}

/** Folders called "year=2024" would add columns of their own. */
const readCsv = async (connection: DuckDBConnection, path: string, tableName: string): Promise<void> => {
  const source = formatSqlStringLiteral(escapePattern(path), 'duckdb')
  await connection.run(
    `CREATE OR REPLACE TABLE ${quoteIdent(tableName, 'duckdb')} AS SELECT * FROM read_csv_auto(${source}, header=true, auto_detect=true, hive_partitioning=false)`,
  )
}

const isOtherEncoding = (error: unknown): boolean => /not utf-8 encoded/i.test(extractErrorMessage(error))

/** The whole file becomes one table of its name. */
export const copyCsv = async (path: string, { connection, folder }: MemoryDatabase): Promise<string[]> => {
  const tableName = sanitizeSqlIdentifier(basename(path))
  try {
    await readCsv(connection, path, tableName).catch(async (error) => {
      if (!isOtherEncoding(error)) throw error
      const copyPath = join(folder, 'utf8.csv')
      await convertToUtf8(path, copyPath)
      await readCsv(connection, copyPath, tableName)
      await rm(copyPath)
    })
    return [tableName]
  } catch (error) {
    throw explainCsvError(error)
  }
}
