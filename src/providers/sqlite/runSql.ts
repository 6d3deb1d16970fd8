import type { QueryOutput } from '@/providers/common/answerQuery'
import { createRowReader } from '@/providers/common/cellValues'
import { findPageRange } from '@/providers/common/pagination'
import { disambiguateColumnNames } from '@/providers/common/resultColumns'
import type { RowValues } from '@/shared/data/cellValue'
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

/** Keeps the page only: a result may hold more rows than fit into memory. */
const readResultSet = (statement: RowStatement, request: QueryRequest): ResultSet => {
  const described = statement.columns()
  const names = disambiguateColumnNames(described.map(({ name }) => name))
  const readRow = createRowReader(names)
  const { start, end } = findPageRange(request)

  const rows: RowValues[] = []
  let count = 0
  for (const values of statement.raw().safeIntegers().iterate()) {
    if (count >= start && count < end) rows.push(readRow(values))
    count++
  }
  return {
    columns: names.map((name, index) => ({
      name,
      dataType: described[index]?.type ?? 'TEXT',
      nullable: true,
    })),
    rows,
    rowCount: rows.length,
    totalRowCountEstimate: count,
    truncated: count > end,
  }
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
