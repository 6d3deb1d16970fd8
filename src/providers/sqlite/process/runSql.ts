import { setImmediate } from 'node:timers/promises'
import { ScriptProgress, SETTINGS_ENDED } from '@/providers/common/scriptProgress'
import { splitScript } from '@/providers/common/splitScript'
import { ROLLED_BACK } from '@/providers/common/transactionText'
import type { SqliteDatabase } from '@/providers/sqlite/engine'
import type { QueryRequest } from '@/shared/data/queryRequest'
import { extractErrorMessage } from '@/shared/errorMessage'
import { explainSqliteError } from './explainSqliteError'
import type { WrittenOutput, WrittenResultSet } from './protocol'
import { type RowStatement, readRows } from './readRows'
import { readSettings } from './readSettings'
import type { RunningTask } from './tasks'

/** The rows that a statement returns, or how many it has changed: nothing for those such as BEGIN. */
const runStatement = (
  statement: RowStatement,
  request: QueryRequest,
  { throwIfStopped, retryUnlocked }: RunningTask,
): Promise<WrittenResultSet> =>
  retryUnlocked(() => {
    if (statement.reader) return readRows(statement, request, throwIfStopped)
    const { changes } = statement.run()
    const affectedRows = statement.readonly ? undefined : changes
    return { columns: [], rowsJson: [], rowCount: 0, affectedRows }
  })

/**
 * Runs the statements in order. After a failure, a transaction that the text has begun is rolled back, and the session's
 * settings are as they were.
 */
const runScript = async (
  database: SqliteDatabase,
  request: QueryRequest,
  task: RunningTask,
  settings: string[],
): Promise<WrittenOutput> => {
  const { sql } = request
  const resultSets: WrittenResultSet[] = []
  let isUsersTransaction = database.inTransaction
  const progress = new ScriptProgress(sql, 'sqlite')
  try {
    for (const { text } of splitScript(sql, 'sqlite')) {
      await setImmediate()
      task.throwIfStopped()
      const statement: RowStatement = await task.prepare(text)
      resultSets.push(await runStatement(statement, request, task))
      progress.add(database.inTransaction)
      if (!database.inTransaction) isUsersTransaction = false
    }
    return { resultSets }
  } catch (error) {
    const isUndone = database.inTransaction !== isUsersTransaction
    if (isUndone && database.inTransaction) database.exec('ROLLBACK')
    const changed = settings.filter((setting) => !readSettings(database).includes(setting))
    for (const setting of changed) database.pragma(setting)
    const text = explainSqliteError(error, database.readonly)
    const explained = progress.explain(isUndone ? `${text}\n${ROLLED_BACK}` : text, isUndone)
    if (changed.length > 0) explained.error += `\n${SETTINGS_ENDED}`
    return { resultSets: [], ...explained }
  }
}

const holdsSeveralStatements = (error: unknown): boolean =>
  extractErrorMessage(error).includes('more than one statement')

export const runSql = async (
  database: SqliteDatabase,
  request: QueryRequest,
  task: RunningTask,
): Promise<WrittenOutput> => {
  const sql = request.sql.trim()
  if (!sql) return { resultSets: [] }
  // The engine changes some as soon as it prepares the statement.
  const settings = readSettings(database)
  let statement: RowStatement
  try {
    statement = await task.prepare(sql)
  } catch (error) {
    if (!holdsSeveralStatements(error)) throw error
    return runScript(database, request, task, settings)
  }
  const wasInTransaction = database.inTransaction
  try {
    return { resultSets: [await runStatement(statement, request, task)] }
  } catch (error) {
    // Some errors end the transaction, such as a conflict in a table declared with ON CONFLICT ROLLBACK.
    if (!wasInTransaction || database.inTransaction) throw error
    return { resultSets: [], error: `${explainSqliteError(error, database.readonly)}\n${ROLLED_BACK}` }
  }
}
