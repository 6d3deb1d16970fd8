/*
 * Turns rows into a file in one of four formats and reports the outcome as a value.
 * `exportResults` settles which rows and columns to use, then hands them to the writer of the
 * format. The text formats are chains of generators that make each line when it is asked for, and
 * `writeStreamText` pulls them in batches into a file that `replaceFile` manages. The workbook has
 * a writer of its own.
 */
import type { RowValues } from '@/shared/data/cellValue'
import type { SqlDialect } from '@/shared/data/sqlDialect'
import { extractErrorMessage } from '@/shared/errorMessage'
import type {
  ExportColumn,
  ResultsExportFormat,
  ResultsExportRequest,
  ResultsExportResult,
} from '@/shared/exports/resultsExport'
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
    // Each batch is awaited before the next is made, which keeps the texts in order and gives
    // other work a turn.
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
      // A missing value has to become null, because JSON.stringify gives undefined for undefined
      // and not a text.
      const value = read(row) ?? null
      const text = JSON.stringify(value, null, 2)
      // A nested value is indented as if it stood at the margin, so its later lines move in by
      // four spaces. Line breaks inside strings are already escaped and can't be hit.
      return key + (typeof value === 'object' ? text.replaceAll('\n', '\n    ') : text)
    })
    yield texts.length ? `${separator}  {${texts.join(',')}\n  }` : `${separator}  {}`
    // The comma is written in front of every row but the first, so none is left after the last. An
    // empty separator at the end also tells that there were no rows, which gives '[\n]\n'.
    separator = ',\n'
  }
  yield separator ? '\n]\n' : ']\n'
}

/** What the connection of the rows adds to an export. */
interface ExportSource {
  runFullQuery?: (query: FullQuery) => Promise<FullQueryRows>
  dialect?: SqlDialect
}

/** Writes the rows at hand, or all of the query's, to the request's file. It never throws. */
export const exportResults = async (
  request: ResultsExportRequest,
  { runFullQuery, dialect }: ExportSource = {},
): Promise<ResultsExportResult> => {
  const { sql, scope, format, filePath } = request
  try {
    const isFull = scope === 'full_query' && sql && runFullQuery
    // The query runs before any writer starts, so when it fails the file hasn't been touched.
    const full = isFull ? await runFullQuery({ ...request, sql }) : undefined
    // A full result replaces both the columns and the rows of the request, so that the two always
    // belong together.
    const { columns, rows = [] } = full ?? request
    // An own key is asked for, because a format such as 'constructor' would otherwise find an
    // inherited function.
    if (!Object.hasOwn(WRITERS, format)) throw new Error(`Unsupported export format: ${format}`)
    const written = await WRITERS[format](request, resolveColumns(columns, rows), rows, dialect)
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

type WriteRows = (
  request: ResultsExportRequest,
  columns: readonly ExportColumn[],
  rows: RowValues[],
  dialect: SqlDialect | undefined,
) => Promise<{ bytesWritten: number; shortenedCells?: number }>

const namesOf = (columns: readonly ExportColumn[]) => columns.map(({ name }) => name)

/**
 * Read only when an export runs, so it may be defined below `exportResults`.
 */
const WRITERS: Record<ResultsExportFormat, WriteRows> = {
  csv: ({ filePath, includeHeaders, sanitizeCsvFormulas }, columns, rows) => {
    const lines = buildCsvLines(
      namesOf(columns),
      rows,
      sanitizeCsvFormulas ? guardedCsvField : formatCsvField,
    )
    // The first line is the names, and taking it here leaves the generator at the first row.
    if (includeHeaders === false) lines.next()
    return writeStreamText(filePath, endLines(lines, '\r\n'))
  },
  json: ({ filePath }, columns, rows) => writeStreamText(filePath, buildJsonChunks(namesOf(columns), rows)),
  sql: (request, columns, rows, dialect) =>
    writeStreamText(request.filePath, endLines(buildSqlStatements(request, columns, rows, dialect), '\n')),
  xlsx: (request, columns, rows) => writeXlsxFile(request.filePath, columns, rows, request),
}

/**
 * Every line gets its end, the last one too, and stays lazy: a line is made only when the file
 * asks for it.
 */
function* endLines(lines: Iterable<string>, end: string): Generator<string> {
  for (const line of lines) yield line + end
}
