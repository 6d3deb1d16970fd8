import type { QueryOutput } from '@/providers/common/answerQuery'
import { ResultPage } from '@/providers/common/resultPage'
import type { QueryRequest } from '@/shared/data/queryRequest'
import type { ResultSet } from '@/shared/data/queryResult'
import { extractErrorMessage } from '@/shared/errorMessage'
import type { SqliteActiveConnection } from './activeConnection'
import type { SqliteStatement } from './engine'

type RowStatement = SqliteStatement<[], unknown[]>

const describeChange = (affectedRows: number): ResultSet => ({
  columns: [],
  rows: [],
  rowCount: 0,
  affectedRows,
})

const readResultSet = (statement: RowStatement, request: QueryRequest): ResultSet => {
  const columns = statement
    .columns()
    .map(({ name, type }) => ({ name, dataType: type ?? 'TEXT', nullable: true }))
  const page = new ResultPage(columns, request)
  for (const values of statement.raw().safeIntegers().iterate()) page.add(() => values)
  return page.finish()
}

const holdsSeveralStatements = (error: unknown): boolean =>
  extractErrorMessage(error).includes('more than one statement')

/** One statement gives its rows or its changes; of several, run in order, only their success is told. */
export const runSql = (
  { db, counting }: SqliteActiveConnection,
  sql: string,
  request: QueryRequest,
): QueryOutput => {
  let statement: RowStatement
  try {
    statement = db.prepare(sql)
  } catch (error) {
    if (!holdsSeveralStatements(error)) throw error
    counting?.stop()
    db.exec(sql)
    return { resultSets: [describeChange(0)], messages: ['Script executed successfully.'] }
  }
  if (!statement.readonly || db.inTransaction) counting?.stop()
  return {
    resultSets: [
      statement.reader ? readResultSet(statement, request) : describeChange(statement.run().changes),
    ],
  }
}
