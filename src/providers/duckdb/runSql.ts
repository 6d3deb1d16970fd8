import type { DuckDBConnection, DuckDBResult } from '@duckdb/node-api'
import { createRowReader } from '@/providers/common/cellValues'
import { findPageRange } from '@/providers/common/pagination'
import { disambiguateColumnNames } from '@/providers/common/resultColumns'
import type { RowValues } from '@/shared/data/cellValue'
import type { QueryRequest } from '@/shared/data/queryRequest'
import type { ResultSet } from '@/shared/data/queryResult'
import { extractErrorMessage } from '@/shared/errorMessage'
import { convertValue } from './convertValue'

/** Reads to the end, since the rows are counted, but keeps only those of the page. */
const readPage = async (
  result: DuckDBResult,
  readRow: (values: readonly unknown[]) => RowValues,
  request: QueryRequest,
): Promise<Omit<ResultSet, 'columns'>> => {
  const { start, end } = findPageRange(request)
  const rows: RowValues[] = []
  let total = 0
  for (;;) {
    const chunk = await result.fetchChunk()
    if (!chunk?.rowCount) break
    const first = Math.max(start - total, 0)
    const last = Math.min(end - total, chunk.rowCount)
    for (let index = first; index < last; index += 1) {
      rows.push(readRow(chunk.convertRowValues(index, convertValue)))
    }
    total += chunk.rowCount
  }
  return { rows, rowCount: rows.length, totalRowCountEstimate: total, truncated: end < total }
}

/** What the client says of a text that it can't split into statements; nothing has run then. */
const NOT_SPLIT = /^(?:Failed to extract statements|Error in native callback)/

const openResult = (connection: DuckDBConnection, sql: string): Promise<DuckDBResult> =>
  connection.stream(sql).catch((error) => {
    if (!NOT_SPLIT.test(extractErrorMessage(error))) throw error
    // Given whole, a faulty text gets the engine's own words, and one of comments alone is no fault.
    return connection.run(sql)
  })

/** Runs every statement of the text and answers the result of the last one. */
export const runSql = async (connection: DuckDBConnection, request: QueryRequest): Promise<ResultSet> => {
  const result = await openResult(connection, request.sql)
  try {
    const names = disambiguateColumnNames(result.columnNames())
    const types = result.columnTypes()
    const columns = names.map((name, index) => ({ name, dataType: String(types[index]), nullable: true }))
    return { columns, ...(await readPage(result, createRowReader(names), request)) }
  } finally {
    result.closeSync()
  }
}
