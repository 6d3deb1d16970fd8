import { type DuckDBConnection, type DuckDBResult, ResultReturnType, StatementType } from '@duckdb/node-api'
import { ResultPage } from '@/providers/common/resultPage'
import type { QueryRequest } from '@/shared/data/queryRequest'
import type { ResultSet } from '@/shared/data/queryResult'
import { extractErrorMessage } from '@/shared/errorMessage'
import { convertValue } from './convertValue'

/** What the client says of a text that it can't split into statements; nothing has run then. */
const NOT_SPLIT = /^(?:Failed to extract statements|Error in native callback)/

const openResult = (connection: DuckDBConnection, sql: string): Promise<DuckDBResult> =>
  connection.stream(sql).catch((error) => {
    if (!NOT_SPLIT.test(extractErrorMessage(error))) throw error
    // Run as a whole, a faulty text gets the engine's own error, and a text of comments alone gets none.
    return connection.run(sql)
  })

/** Runs every statement of the text and returns the result of the last one. */
export const runSql = async (connection: DuckDBConnection, request: QueryRequest): Promise<ResultSet> => {
  const result = await openResult(connection, request.sql)
  try {
    // For a change the engine returns only a count, as a column of a result.
    if (result.returnType !== ResultReturnType.QUERY_RESULT) return { columns: [], rows: [], rowCount: 0 }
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

/** Throws unless the text is one query, which changes nothing. */
export const requireQuery = async (connection: DuckDBConnection, sql: string): Promise<void> => {
  const statements = await connection.extractStatements(sql)
  const query = statements.count === 1 ? await statements.prepare(0) : undefined
  const isQuery = query?.statementType === StatementType.SELECT
  query?.destroySync()
  if (!isQuery) throw new Error('The program runs only queries by itself.')
}
