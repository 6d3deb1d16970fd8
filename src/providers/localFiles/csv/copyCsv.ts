import { open, rm } from 'node:fs/promises'
import { basename, join } from 'node:path'
import type { DuckDBConnection } from '@duckdb/node-api'
import { sanitizeSqlIdentifier } from '@/providers/common/sanitizeSqlIdentifier'
import type { MemoryDatabase } from '@/providers/duckdb/memoryDatabase'
import type { CopiedTable } from '@/providers/duckdb/sourceTable'
import { extractErrorMessage } from '@/shared/errorMessage'
import { formatSqlStringLiteral } from '@/shared/sql/literals'
import { quoteIdent } from '@/shared/sql/quoting'
import { convertToUtf8, isUtf8File } from './convertToUtf8'
import type { CsvDialect } from './csvRecords'
import { EVEN_DIALECT, evenOut, nameColumn } from './evenOut'
import { findLayout } from './findLayout'
import { fitColumnTypes } from './fitColumnTypes'
import { passOverTotals } from './passOverTotals'

const SAMPLE_BYTES = 2 ** 20

const NO_TABLE = 'No table was found in the file. It is damaged or holds no comma-separated values.'

const readSample = async (path: string): Promise<string> => {
  const file = await open(path)
  const { buffer, bytesRead } = await file.read(Buffer.alloc(SAMPLE_BYTES)).finally(() => file.close())
  return new TextDecoder().decode(buffer.subarray(0, bytesRead))
}

/** The engine would take these characters for a pattern that other files match too. */
const escapePattern = (path: string): string => path.replace(/[[*?]/g, '[$&]')

/** The engine's error goes on with a page of settings that nobody can change here. */
const explainCsvError = (error: unknown): Error => {
  const message = extractErrorMessage(error)
  if (/error when sniffing/i.test(message)) return new Error(NO_TABLE)
  return new Error(message.split(/\n\s*(?:\n|Possible)/, 1).join(), { cause: error })
}

/**
 * Loads every value as text and returns the names of the columns. If the engine guessed, it would skip lines,
 * take another one for the header, round later values, and add columns for folders called "year=2024".
 */
const loadTexts = async (
  connection: DuckDBConnection,
  table: string,
  path: string,
  dialect: CsvDialect,
  /** Of a file without headings. */
  names?: string[],
): Promise<string[]> => {
  const literal = (text: string) => formatSqlStringLiteral(text, 'duckdb')
  const header = names ? `header=false, names=[${names.map(literal).join(', ')}]` : 'header=true'
  await connection.run(`CREATE OR REPLACE TABLE ${table} AS FROM read_csv(${literal(escapePattern(path))},
    delim=${literal(dialect.delimiter)}, quote=${literal(dialect.quote)}, escape=${literal(dialect.escape)},
    ${header}, skip=0, comment='', all_varchar=true, strict_mode=true, hive_partitioning=false)`)
  return (await connection.run(`FROM ${table} LIMIT 0`)).columnNames()
}

/** The whole file becomes one table of its name. Its first line is the header, unless that is a title above the table. */
export const copyCsv = async (
  filePath: string,
  { connection, folder }: MemoryDatabase,
): Promise<CopiedTable[]> => {
  const tableName = sanitizeSqlIdentifier(basename(filePath))
  const table = quoteIdent(tableName, 'duckdb')
  const utf8Path = join(folder, 'utf8.csv')
  const evenPath = join(folder, 'even.csv')
  try {
    const path = (await isUtf8File(filePath)) ? filePath : utf8Path
    if (path === utf8Path) await convertToUtf8(filePath, utf8Path)
    const sample = await readSample(path)
    const [firstLine] = /[^\r\n]+/.exec(sample) ?? []
    if (!firstLine || firstLine.includes('\0')) throw new Error(NO_TABLE)
    const layout = findLayout(sample)

    const startsWithTable = layout.headerRow <= 0 && sample.startsWith(firstLine)
    const names = layout.headerRow < 0 ? Array.from({ length: layout.width }, nameColumn) : undefined
    let columnNames = startsWithTable
      ? await loadTexts(connection, table, path, layout.dialect, names).catch(() => [])
      : []
    if (columnNames.length !== layout.width) {
      await evenOut(path, layout, evenPath)
      columnNames = await loadTexts(connection, table, evenPath, EVEN_DIALECT)
    }
    const totals = await passOverTotals(connection, table, columnNames, layout.dialect.delimiter)
    const oddWords = await fitColumnTypes(connection, table, columnNames, layout.dialect.delimiter)
    return [{ name: tableName, passedOver: [...layout.linesAbove, ...totals], oddWords }]
  } catch (error) {
    throw explainCsvError(error)
  } finally {
    await Promise.all([utf8Path, evenPath].map((path) => rm(path, { force: true })))
  }
}
