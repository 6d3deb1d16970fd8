import type { RowValues } from '@/shared/data/cellValue'
import type { SqlDialect } from '@/shared/data/sqlDialect'
import { extractErrorMessage } from '@/shared/errorMessage'
import type { ExportColumn, ResultsExportRequest, ResultsExportResult } from '@/shared/exports/resultsExport'
import { cellReader } from '@/shared/grid/rows/cellText'
import { buildCsvLines, formatCsvField, guardedCsvField } from './csvLines'
import type { FullQuery, FullQueryRows } from './fetchFullQuery'
import { inBatches } from './inBatches'
import { replaceFile } from './replaceFile'
import { resolveColumns } from './resolveColumns'
import { buildSqlStatements } from './sqlStatements'
import { writeXlsxFile } from './writeXlsxFile'

/** Writes texts one after the other as they are made. Other requests are answered meanwhile. */
const writeStreamText = async (filePath: string, texts: Iterable<string>) => ({
  bytesWritten: await replaceFile(filePath, async (file) => {
    for (const batch of inBatches(texts)) await file.appendFile(batch)
  }),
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

type FullQueryRunner = (query: FullQuery) => Promise<FullQueryRows>

/** What the connection of the rows adds to an export. */
interface ExportSource {
  runFullQuery?: FullQueryRunner
  dialect?: SqlDialect
}

/** Writes the rows at hand, or all of the query's, to the request's file. It never throws. */
export const exportResults = async (
  request: ResultsExportRequest,
  { runFullQuery, dialect }: ExportSource = {},
): Promise<ResultsExportResult> => {
  const { connectionId, sql, scope, filePath } = request
  try {
    const isFull = scope === 'full_query' && sql && runFullQuery
    const { columns: shown, ownSession } = request
    const full = isFull ? await runFullQuery({ connectionId, sql, columns: shown, ownSession }) : undefined
    const { columns, rows = [] } = full ?? request
    const written = await writeRows(request, resolveColumns(columns, rows), rows, dialect)
    return {
      ok: true,
      filePath,
      rowsExported: rows.length,
      ...written,
      ...(full?.truncated && { isIncomplete: true }),
    }
  } catch (error) {
    return { ok: false, filePath, rowsExported: 0, bytesWritten: 0, error: extractErrorMessage(error) }
  }
}

const writeRows = (
  request: ResultsExportRequest,
  columns: readonly ExportColumn[],
  rows: RowValues[],
  dialect: SqlDialect | undefined,
) => {
  const { format, filePath, includeHeaders, sanitizeCsvFormulas = false } = request
  const names = columns.map(({ name }) => name)
  switch (format) {
    case 'csv': {
      const lines = buildCsvLines(names, rows, sanitizeCsvFormulas ? guardedCsvField : formatCsvField)
      if (includeHeaders === false) lines.next()
      return writeStreamText(filePath, endLines(lines, '\r\n'))
    }
    case 'json':
      return writeStreamText(filePath, buildJsonChunks(names, rows))
    case 'sql':
      return writeStreamText(filePath, endLines(buildSqlStatements(request, columns, rows, dialect), '\n'))
    case 'xlsx':
      return writeXlsxFile(filePath, columns, rows, request)
    default:
      throw new Error(`Unsupported export format: ${format}`)
  }
}

function* endLines(lines: Iterable<string>, end: string): Generator<string> {
  for (const line of lines) yield line + end
}
