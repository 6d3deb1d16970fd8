import { setImmediate } from 'node:timers/promises'
import { LastingChanges } from '@/providers/common/lastingChanges'
import { ROLLED_BACK } from '@/providers/common/transactionText'
import type { SqliteDatabase } from '@/providers/sqlite/engine'
import type { QueryRequest } from '@/shared/data/queryRequest'
import { extractErrorMessage } from '@/shared/errorMessage'
import { explainSqliteError } from './explainSqliteError'
import type { WrittenOutput, WrittenResultSet } from './protocol'
import { type RowStatement, readRows } from './readRows'
import { splitScript } from './splitScript'
import type { RunningTask } from './tasks'

const describeChange = (affectedRows: number): WrittenResultSet => ({
  columns: [],
  rowsJson: [],
  rowCount: 0,
  affectedRows,
})

/** Runs the statements in order. After a failure, a transaction that the text has begun is rolled back. */
const runScript = async (
  database: SqliteDatabase,
  sql: string,
  { throwIfStopped, prepare, retryUnlocked }: RunningTask,
): Promise<WrittenOutput> => {
  let isUsersTransaction = database.inTransaction
  const changes = new LastingChanges(sql)
  try {
    for (const statement of splitScript(sql)) {
      await setImmediate()
      throwIfStopped()
      const isChange = !(await prepare(statement)).readonly
      await retryUnlocked(() => database.exec(statement))
      changes.add(isChange, database.inTransaction)
      if (!database.inTransaction) isUsersTransaction = false
    }
    return { resultSets: [describeChange(0)], messages: ['Script executed successfully.'] }
  } catch (error) {
    const isUndone = database.inTransaction !== isUsersTransaction
    if (isUndone && database.inTransaction) database.exec('ROLLBACK')
    const text = explainSqliteError(error, database.readonly)
    return {
      resultSets: [],
      error: changes.explain(isUndone ? `${text}\n${ROLLED_BACK}` : text, isUndone),
    }
  }
}

const holdsSeveralStatements = (error: unknown): boolean =>
  extractErrorMessage(error).includes('more than one statement')

/** A single statement returns its rows or its changes. Several ones return only whether they succeeded. */
export const runSql = async (
  database: SqliteDatabase,
  request: QueryRequest,
  task: RunningTask,
): Promise<WrittenOutput> => {
  const sql = request.sql.trim()
  if (!sql) return { resultSets: [] }
  let statement: RowStatement
  try {
    statement = await task.prepare(sql)
  } catch (error) {
    if (!holdsSeveralStatements(error)) throw error
    return runScript(database, sql, task)
  }
  const wasInTransaction = database.inTransaction
  try {
    const run = () =>
      statement.reader
        ? readRows(statement, request, task.throwIfStopped)
        : describeChange(statement.run().changes)
    return { resultSets: [await task.retryUnlocked(run)] }
  } catch (error) {
    // Some errors end the transaction, such as a conflict in a table declared with ON CONFLICT ROLLBACK.
    if (!wasInTransaction || database.inTransaction) throw error
    return { resultSets: [], error: `${explainSqliteError(error, database.readonly)}\n${ROLLED_BACK}` }
  }
}
