import type { QueryOutput } from '@/providers/common/answerQuery'
import { letOthersIn } from '@/providers/common/letOthersIn'
import { ResultPage } from '@/providers/common/resultPage'
import { COUNTING_MS } from '@/providers/common/rowCounting'
import { CONNECTION_CLOSED, type Turns } from '@/providers/common/turns'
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

const DEFAULT_TIMEOUT_MS = 30_000

const readResultSet = async (
  statement: RowStatement,
  request: QueryRequest,
  turns: Turns,
): Promise<ResultSet> => {
  const columns = statement
    .columns()
    .map(({ name, type }) => ({ name, dataType: type ?? 'TEXT', nullable: true }))
  const page = new ResultPage(columns, request)
  const timeoutMs = request.timeoutMs || DEFAULT_TIMEOUT_MS
  // Counted from the first row: what the engine has worked out before it would be a waste to throw away.
  let readingEnd: number | undefined
  let countingEnd: number | undefined
  let isCountGivenUp = false

  const isEnough = (): boolean => {
    // A statement that writes must come to its end.
    if (!statement.readonly) return false
    if (turns.isClosed) throw new Error(CONNECTION_CLOSED)
    const now = performance.now()
    if (page.isCut) {
      countingEnd ??= now + COUNTING_MS
      isCountGivenUp = now > countingEnd
    } else {
      readingEnd ??= now + timeoutMs
      if (now > readingEnd)
        throw new Error(`Query timed out after ${Math.round(timeoutMs / 1000)}s. Ask for fewer rows.`)
    }
    return isCountGivenUp || page.isTooLong
  }
  await letOthersIn(statement.raw().safeIntegers().iterate(), (values) => page.add(() => values), isEnough)
  return isCountGivenUp ? page.finishUncounted() : page.finish()
}

const holdsSeveralStatements = (error: unknown): boolean =>
  extractErrorMessage(error).includes('more than one statement')

/** One statement gives its rows or its changes; of several, run in order, only their success is told. */
export const runSql = async (
  { db, counting, turns }: SqliteActiveConnection,
  sql: string,
  request: QueryRequest,
): Promise<QueryOutput> => {
  // What another program has changed in the schema is seen by reading it; else columns would come under their old names.
  db.prepare('SELECT 1 FROM sqlite_schema LIMIT 1').get()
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
      statement.reader
        ? await readResultSet(statement, request, turns)
        : describeChange(statement.run().changes),
    ],
  }
}
