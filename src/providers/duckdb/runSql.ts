import {
  type DuckDBConnection,
  type DuckDBExtractedStatements,
  type DuckDBResult,
  ResultReturnType,
  StatementType,
} from '@duckdb/node-api'
import { ResultPage } from '@/providers/common/resultPage'
import type { QueryRequest } from '@/shared/data/queryRequest'
import type { ResultSet } from '@/shared/data/queryResult'
import { extractErrorMessage } from '@/shared/errorMessage'
import { convertValue } from './convertValue'

/** What the client says of a text that it can't split into statements; nothing has run then. */
const NOT_SPLIT = /^(?:Failed to extract statements|Error in native callback)/

const NO_ROWS: ResultSet = { columns: [], rows: [], rowCount: 0 }

const readResult = async (result: DuckDBResult, request: QueryRequest): Promise<ResultSet> => {
  try {
    // For a change the engine returns only a count, as a column of a result.
    if (result.returnType !== ResultReturnType.QUERY_RESULT) return NO_ROWS
    const types = result.columnTypes()
    const columns = result
      .columnNames()
      .map((name, index) => ({ name, dataType: String(types[index]), nullable: true }))
    const page = new ResultPage(columns, request)
    for (;;) {
      const chunk = await result.fetchChunk()
      if (!chunk?.rowCount) return page.finish()
      for (let index = 0; index < chunk.rowCount; index += 1) {
        page.add(() => chunk.convertRowValues(index, convertValue))
      }
      if (page.isEnough) return page.finish()
    }
  } finally {
    result.closeSync()
  }
}

const runStatement = async (
  statements: DuckDBExtractedStatements,
  index: number,
  request: QueryRequest,
): Promise<ResultSet> => {
  const statement = await statements.prepare(index)
  try {
    return await readResult(await statement.stream(), request)
  } finally {
    statement.destroySync()
  }
}

/** Runs the statements of the text in order, and returns the rows of each that has some to show. */
export const runSql = async (connection: DuckDBConnection, request: QueryRequest): Promise<ResultSet[]> => {
  const { sql } = request
  const statements = await connection.extractStatements(sql).catch((error) => {
    if (!NOT_SPLIT.test(extractErrorMessage(error))) throw error
  })
  // Run as a whole, a faulty text gets the engine's own error, and a text of comments alone gets none.
  if (!statements) return [await readResult(await connection.run(sql), request)]
  const results: ResultSet[] = []
  for (let index = 0; index < statements.count; index += 1)
    results.push(await runStatement(statements, index, request))
  const shown = results.filter(({ columns }) => columns.length > 0)
  return shown.length > 0 ? shown : [NO_ROWS]
}

/** Throws unless the text is one query, which changes nothing. */
export const requireQuery = async (connection: DuckDBConnection, sql: string): Promise<void> => {
  const statements = await connection.extractStatements(sql)
  const query = statements.count === 1 ? await statements.prepare(0) : undefined
  const isQuery = query?.statementType === StatementType.SELECT
  query?.destroySync()
  if (!isQuery) throw new Error('The program runs only queries by itself.')
}
