import type { RowValues } from '@/shared/data/cellValue'
import type { ResultSet } from '@/shared/data/queryResult'
import { extractErrorMessage } from '@/shared/errorMessage'
import type { ResultsExportRequest, ResultsExportResult } from '@/shared/exports/resultsExport'
import { cellReader } from '@/shared/grid/rows/cellText'
import { buildCsvLines } from './csvLines'
import type { FullQuery } from './fetchFullQuery'
import { inBatches } from './inBatches'
import { replaceFile } from './replaceFile'
import { resolveColumns } from './resolveColumns'
import { buildSqlStatements } from './sqlStatements'
import { writeXlsxFile } from './writeXlsxFile'

/** Writes texts one after the other as they are made. Other requests are answered meanwhile. */
const writeStreamText = (filePath: string, texts: Iterable<string>): Promise<number> =>
  replaceFile(filePath, async (file) => {
    for (const batch of inBatches(texts)) await file.appendFile(batch)
  })

/**
 * An array with one object for each row. The members are put together here, because an object of the language
 * would move names such as "2024" to the front.
 */
function* buildJsonChunks(columns: readonly string[], rows: Iterable<RowValues>): Generator<string> {
  const members = columns.map((name) => ({ key: `\n    ${JSON.stringify(name)}: `, read: cellReader(name) }))
  yield '[\n'
  let separator = ''
  for (const row of rows) {
    const texts = members.map(({ key, read }) => {
      const value = read(row) ?? null
      const text = JSON.stringify(value, null, 2)
      return key + (typeof value === 'object' ? text.replaceAll('\n', '\n    ') : text)
    })
    yield texts.length ? `${separator}  {${texts.join(',')}\n  }` : `${separator}  {}`
    separator = ',\n'
  }
  yield separator ? '\n]\n' : ']\n'
}

export type FullQueryRunner = (query: FullQuery) => Promise<Pick<ResultSet, 'columns' | 'rows'>>

/** Writes the rows at hand, or all of the query's, to the request's file. It never throws. */
export const exportResults = async (
  request: ResultsExportRequest,
  runFullQuery?: FullQueryRunner,
): Promise<ResultsExportResult> => {
  const { connectionId, sql, scope, filePath, columns, rows = [] } = request
  try {
    const isFull = scope === 'full_query' && sql && runFullQuery
    const source = isFull ? await runFullQuery({ connectionId, sql, columns }) : { columns, rows }
    const bytesWritten = await writeRows(request, resolveColumns(source.columns, source.rows), source.rows)
    return { ok: true, filePath, rowsExported: source.rows.length, bytesWritten }
  } catch (error) {
    return { ok: false, filePath, rowsExported: 0, bytesWritten: 0, error: extractErrorMessage(error) }
  }
}

const writeRows = (request: ResultsExportRequest, columns: string[], rows: RowValues[]): Promise<number> => {
  const { format, filePath, tableName, includeHeaders } = request
  switch (format) {
    case 'csv': {
      const lines = buildCsvLines(columns, rows)
      if (includeHeaders === false) lines.next()
      return writeStreamText(filePath, endLines(lines, '\r\n'))
    }
    case 'json':
      return writeStreamText(filePath, buildJsonChunks(columns, rows))
    case 'sql':
      return writeStreamText(filePath, endLines(buildSqlStatements(tableName, columns, rows), '\n'))
    case 'xlsx':
      return writeXlsxFile(filePath, columns, rows, request)
    default:
      throw new Error(`Unsupported export format: ${format}`)
  }
}

function* endLines(lines: Iterable<string>, end: string): Generator<string> {
  for (const line of lines) yield line + end
}
