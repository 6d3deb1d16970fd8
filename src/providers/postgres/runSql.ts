import { type PoolClient, Query, type QueryArrayConfig, type ResultBuilder } from 'pg'
import type { QueryOutput } from '@/providers/common/answerQuery'
import { explainLostRun } from '@/providers/common/explainLostRun'
import { explainStop } from '@/providers/common/explainStop'
import { ResultPage } from '@/providers/common/resultPage'
import { extractRichSqlError, readPosition } from '@/providers/common/richSqlError'
import { RowCounting } from '@/providers/common/rowCounting'
import type { Send, Stop } from '@/providers/common/runningQueries'
import { ScriptProgress, SETTINGS_ENDED } from '@/providers/common/scriptProgress'
import { beginsTransaction, ROLLED_BACK, startsWithCommit } from '@/providers/common/transactionText'
import { tellSession } from '@/providers/common/userSession'
import { withoutRowLocks } from '@/providers/common/withoutRowLocks'
import type { QueryRequest } from '@/shared/data/queryRequest'
import type { ResultSet } from '@/shared/data/queryResult'
import type { ServerSession } from './serverSession'
import { nameType } from './typeNames'

type StatementResult = ResultBuilder<unknown[]>

const keepNothing = (): void => {}

interface Text {
  text: string
  /** The server refuses more than one statement. */
  isSingle: boolean
}

interface RowReceiver {
  onRow(values: unknown[], result: StatementResult): void
  /** Called when a statement has ended. If the text fails later, nothing else reports this. */
  onCommand(command: string): void
}

/** Runs the text as one request and passes on its rows as they come. The returned results hold no rows. */
const streamRows = (
  client: PoolClient,
  { text, isSingle }: Text,
  { onRow, onCommand }: RowReceiver,
): Promise<StatementResult[]> =>
  new Promise((resolve, reject) => {
    // The client's types lack this option, so it is spread in.
    const options = isSingle ? { queryMode: 'extended' } : {}
    const config: QueryArrayConfig = { text, rowMode: 'array', ...options }
    const tellCommand = ({ text }: { text: string }) => onCommand(text.split(' ', 1)[0] ?? '')
    let stopTelling = () => {}
    const query = new Query<unknown[]>(config, (error, results) => {
      stopTelling()
      if (error) reject(error)
      // The client gives a list when the text held several statements.
      else resolve([results].flat())
    })
    query.on('row', (values, result) => {
      if (!result) return
      result.addRow = keepNothing
      onRow(values, result)
    })
    // Only `submit` gets the connection, which reports the end of each statement.
    const { submit } = query
    query.submit = (connection) => {
      connection.on('commandComplete', tellCommand)
      stopTelling = () => connection.off('commandComplete', tellCommand)
      return submit.call(query, connection)
    }
    client.query(query)
  })

/** Commands that leave nothing uncommitted, unless the server tells otherwise: a query may call what writes. */
const CHANGES_NOTHING = new Set(
  'BEGIN START COMMIT ROLLBACK SAVEPOINT RELEASE SELECT SHOW SET EXPLAIN'.split(' '),
)

/** Runs the text and returns one result for each statement. */
const readResultSets = async (
  session: ServerSession,
  request: QueryRequest,
  isReader: boolean,
  counting: RowCounting,
): Promise<ResultSet[]> => {
  const pages = new Map<StatementResult, ResultPage>()
  const openPage = (result: StatementResult): ResultPage => {
    const columns = result.fields.map(({ name, dataTypeID }) => ({
      name,
      dataType: nameType(dataTypeID),
      nullable: true,
    }))
    const page = new ResultPage(columns, request)
    pages.set(result, page)
    return page
  }
  const findPage = (result: StatementResult) => pages.get(result) ?? openPage(result)

  const text = { text: request.sql, isSingle: isReader }
  const results = await session.send((client) =>
    streamRows(client, text, {
      onRow: (values, result) => {
        const page = findPage(result)
        page.add(() => values)
        // To stop a statement of the user's transaction would end all of it.
        if (isReader || !session.isInTransaction) counting.watch(page)
      },
      onCommand: (command) => {
        if (!CHANGES_NOTHING.has(command)) session.hasChanges = true
        // The server treats all statements up to a COMMIT as one transaction.
        session.progress.add(command !== 'COMMIT')
      },
    }),
  )
  return results.map((result) => {
    const resultSet = findPage(result).finish()
    const { fields, rowCount } = result
    return fields.length || rowCount === null ? resultSet : { ...resultSet, affectedRows: rowCount }
  })
}

const runCounted = (
  session: ServerSession,
  request: QueryRequest,
  isReader: boolean,
  stop: Stop,
): Promise<ResultSet[]> => {
  const counting = new RowCounting(request.sql, 'postgres', stop)
  return counting.follow(() => readResultSets(session, request, isReader, counting))
}

interface TextOutcome {
  resultSets: ResultSet[]
  messages: string[]
  failure?: unknown
}

const runText = async (
  session: ServerSession,
  request: QueryRequest,
  send: Send,
  isReader = false,
): Promise<TextOutcome> => {
  const messages: string[] = []
  const addNotice = ({ message }: { message?: string }) => {
    if (message) messages.push(message)
  }
  session.client.on('notice', addNotice)
  try {
    return { resultSets: await send((stop) => runCounted(session, request, isReader, stop)), messages }
  } catch (failure) {
    return { resultSets: [], messages, failure }
  } finally {
    session.client.off('notice', addNotice)
  }
}

const STAYS_FAILED = 'The open transaction has failed and takes no more statements: run ROLLBACK to end it.'
const NOT_COMMITTED = 'Nothing was committed: the transaction had failed, and its changes were rolled back.'

/** Runs what the user typed, in the user's session. */
export const runSql = async (
  session: ServerSession,
  request: QueryRequest,
  send: Send,
): Promise<QueryOutput> => {
  // The server undoes settings with their transaction, but not those that the text has committed before it fails.
  const mayLeaveSettings = !session.isInTransaction && /\bCOMMIT\b|;\s*END\b/i.test(request.sql)
  const settings = mayLeaveSettings ? await session.readSettings() : undefined
  const output = await runTyped(session, request, send)
  if (output.error !== undefined && settings && !session.isLost && !session.isInTransaction)
    if (await session.restoreSettings(settings)) output.error += `\n${SETTINGS_ENDED}`
  // A question right behind BEGIN would fix the isolation of the transaction.
  const mayAsk =
    !session.isInTransaction ||
    output.resultSets.some(({ columns, affectedRows }) => columns.length || affectedRows)
  if (mayAsk && !session.isLost) await session.learnOwn()
  else if (/search_path|\bschema\b/i.test(request.sql)) await session.learnPath()
  return { ...output, ...tellSession(session) }
}

const runTyped = async (session: ServerSession, request: QueryRequest, send: Send): Promise<QueryOutput> => {
  const { sql } = request
  const { isInTransaction: wasOpen, hasFailedTransaction: hadFailed } = session
  if (!wasOpen) session.hasChanges = false
  session.progress = new ScriptProgress(sql, 'postgres')
  const { failure, ...output } = await runText(session, request, send)
  if (failure === undefined) {
    // The server takes this COMMIT for a ROLLBACK, and answers as if all were well.
    return hadFailed && startsWithCommit(sql, 'postgres') ? { ...output, error: NOT_COMMITTED } : output
  }

  const error = extractRichSqlError(failure, { sql })
  await session.catchUp()
  if (session.isLost) {
    const hadTransaction = wasOpen || beginsTransaction(sql, 'postgres')
    return {
      ...output,
      error: explainLostRun(failure, sql, 'postgres', { hadTransaction, own: session.own }),
    }
  }
  const explain = (text: string) => ({
    ...output,
    ...session.progress.explain(text, true, readPosition(failure, sql)),
  })
  if (!session.hasFailedTransaction) {
    // A COMMIT that fails, such as on a deferred key, has undone the transaction.
    const isUndone = (wasOpen || beginsTransaction(sql, 'postgres')) && !session.progress.hasCommitted
    return explain(isUndone ? `${error}\n${ROLLED_BACK}` : explainStop(error, failure, sql, 'postgres'))
  }
  // If the failed transaction ended here, the user's next statements would be committed one by one.
  if (wasOpen) return explain(`${error}\n${STAYS_FAILED}`)
  await session.rollBack()
  return explain(`${error}\n${ROLLED_BACK}`)
}

/** Reads for the program, in a transaction that ends with the read. */
export const readSql = async (
  session: ServerSession,
  request: QueryRequest,
  send: Send,
): Promise<QueryOutput> => {
  const { failure, ...output } = await runText(
    session,
    { ...request, sql: withoutRowLocks(request.sql, 'postgres') },
    send,
    true,
  )
  return failure === undefined ? output : { ...output, error: extractRichSqlError(failure, request) }
}
