import type { FieldPacket, ResultSetHeader } from 'mysql2'
import type { QueryOutput } from '@/providers/common/answerQuery'
import { explainLostRun } from '@/providers/common/explainLostRun'
import { explainStop, hasStoppedChange } from '@/providers/common/explainStop'
import { writePlainStatements } from '@/providers/common/plainStatements'
import { ResultPage } from '@/providers/common/resultPage'
import { extractRichSqlError } from '@/providers/common/richSqlError'
import { isPlainQuery, RowCounting } from '@/providers/common/rowCounting'
import type { Send, Stop } from '@/providers/common/runningQueries'
import { ScriptProgress, SETTINGS_ENDED } from '@/providers/common/scriptProgress'
import { beginsTransaction, ROLLED_BACK } from '@/providers/common/transactionText'
import { withoutRowLocks } from '@/providers/common/withoutRowLocks'
import type { QueryRequest } from '@/shared/data/queryRequest'
import type { ResultColumn, ResultSet } from '@/shared/data/queryResult'
import { readErrorCode } from '@/shared/errorCode'
import { tokenizeSql } from '@/shared/sql/tokenizer/tokenizeSql'
import type { ActiveMysqlConnection } from './activeConnection'
import { endLeftovers } from './endLeftovers'
import { KEEP_PARTS, mayKeepParts, NOT_ALL_UNDONE } from './lastingParts'
import { isAlive } from './liveClients'
import { commitsEach, isInTransaction, type ServerSession } from './serverSession'
import { writeInUsualMode } from './sqlMode'
import { streamSql } from './streamSql'
import { nameType } from './typeNames'

/** Bits of a field's flags. */
const PRIMARY_KEY = 2
const AUTO_INCREMENT = 512

const describeColumn = (field: FieldPacket): ResultColumn => {
  const flags = Number(field.flags)
  return {
    name: field.name,
    dataType: nameType(field),
    nullable: true,
    ...(flags & PRIMARY_KEY ? { isPrimaryKey: true } : {}),
    ...(flags & AUTO_INCREMENT ? { isIdentity: true } : {}),
  }
}

/** The server treats a comment after the last semicolon as one more statement, which changes nothing. */
const endsWithComment = (sql: string): boolean => {
  const end = sql.slice(sql.lastIndexOf(';') + 1).trim()
  return /^(?:--\s|#|\/\*(?!M?!))/.test(end) && tokenizeSql(sql, 'mysql').at(-1)?.text === ';'
}

interface TextOutcome {
  resultSets: ResultSet[]
  progress: ScriptProgress
  /** Whether a transaction was open behind the last statement that ended. */
  wasOpen: boolean
  /** The server warns when it can't undo all of a transaction. */
  endedWithWarning: boolean
  failure?: unknown
}

const runText = async (
  session: Pick<ServerSession, 'client'> & Partial<ServerSession>,
  request: QueryRequest,
  send: Send,
  /** The text as it would stand in the usual mode. */
  plainSql = request.sql,
): Promise<TextOutcome> => {
  const results: { finish(): ResultSet }[] = []
  const progress = new ScriptProgress(request.sql, 'mysql')
  let isOpen = session.isInTransaction ?? false
  let endedWithWarning = false
  const read = async (counting: RowCounting): Promise<ResultSet[]> => {
    await streamSql(
      session.client,
      { sql: request.sql },
      {
        onFields: (fields) => {
          const page = new ResultPage(fields.map(describeColumn), request)
          results.push(page)
          return (readValues) => {
            page.add(readValues)
            counting.watch(page)
          }
        },
        onRowsEnd: () => {
          // Without autocommit, such a statement begins a transaction.
          isOpen ||= !commitsEach(session.client)
          progress.add(isOpen)
          // It may have called what writes.
          session.hasUncommittedChanges ||= isOpen && !isPlainQuery(plainSql, 'mysql')
        },
        onChange: (change) => {
          session.learnFrom?.(change)
          const { affectedRows, warningStatus } = change
          const wasOpen = isOpen
          isOpen = isInTransaction(session.client)
          endedWithWarning ||= wasOpen && !isOpen && warningStatus > 0
          progress.add(isOpen)
          session.hasUncommittedChanges = isOpen && (session.hasUncommittedChanges || affectedRows > 0)
          results.push({ finish: () => ({ columns: [], rows: [], rowCount: 0, affectedRows }) })
        },
      },
    )
    const resultSets = results.map((result) => result.finish())
    const isEmpty = resultSets.length > 1 && resultSets.at(-1)?.affectedRows === 0
    return isEmpty && endsWithComment(plainSql) ? resultSets.slice(0, -1) : resultSets
  }
  const run = (stop: Stop): Promise<ResultSet[]> => {
    const counting = new RowCounting(plainSql, 'mysql', stop)
    return counting.follow(() => read(counting))
  }
  try {
    return { resultSets: await send(run), progress, wasOpen: isOpen, endedWithWarning }
  } catch (failure) {
    return { resultSets: [], progress, wasOpen: isOpen, endedWithWarning, failure }
  }
}

/** Runs what the user typed, in the user's session. */
export const runSql = async (
  connection: Pick<ActiveMysqlConnection, 'cancelPool'>,
  session: ServerSession,
  request: QueryRequest,
  send: Send,
): Promise<QueryOutput> => {
  const { client, isInTransaction: wasOpen, settings, untoldSettings } = session
  const sql = writeInUsualMode(request.sql, session.sqlMode)
  if (!wasOpen) session.beganAt = performance.now()
  const { resultSets, progress, failure, ...end } = await runText(session, request, send, sql)
  session.learnFromText(sql)
  if (failure === undefined) {
    const isPartlyUndone = end.endedWithWarning && /\bROLLBACK\b/.test(writePlainStatements(sql, 'mysql'))
    return isPartlyUndone ? { resultSets, messages: [NOT_ALL_UNDONE] } : { resultSets }
  }

  session.hasNews = true
  const error = extractRichSqlError(failure)
  const mayHaveBegun = beginsTransaction(sql, 'mysql')
  // Only a deadlock undoes the transaction. Other errors undo just their own statement.
  session.wasRolledBack = end.wasOpen && readErrorCode(failure) === 'ER_LOCK_DEADLOCK'
  const mayHaveChanged = session.wasRolledBack || hasStoppedChange(failure, sql, 'mysql')
  const isUsable = isAlive(client)
  // Asked on another line meanwhile.
  const keeping = mayHaveChanged && mayKeepParts(connection, session)
  if (!(await isUsable)) {
    const hadTransaction = wasOpen || mayHaveBegun
    return { resultSets, error: explainLostRun(failure, sql, 'mysql', { hadTransaction, own: session.own }) }
  }
  let keepsParts: boolean
  if (!wasOpen && mayHaveBegun && session.isInTransaction) {
    const [undone] = await client.promise().query<ResultSetHeader>('ROLLBACK')
    keepsParts = undone.warningStatus > 0
    session.wasRolledBack = true
  } else keepsParts = await keeping
  const hadLeftovers = await endLeftovers(session, sql, { settings, untoldSettings })
  const { wasRolledBack } = session
  const reason = wasRolledBack ? `${error}\n${ROLLED_BACK}` : explainStop(error, failure, sql, 'mysql')
  const explained = progress.explain(reason, wasRolledBack && keepsParts ? 'partly' : wasRolledBack)
  if (keepsParts) explained.error += `\n${KEEP_PARTS}`
  if (hadLeftovers) explained.error += `\n${SETTINGS_ENDED}`
  return { resultSets, ...explained }
}

/** Reads for the program, in a transaction that ends with the read. */
export const readSql = async (
  session: Pick<ServerSession, 'client'>,
  request: QueryRequest,
  send: Send,
): Promise<QueryOutput> => {
  const { resultSets, failure } = await runText(
    session,
    { ...request, sql: withoutRowLocks(request.sql, 'mysql') },
    send,
  )
  return failure === undefined ? { resultSets } : { resultSets, error: extractRichSqlError(failure) }
}
