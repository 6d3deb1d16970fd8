import type { QueryOutput } from '@/providers/common/answerQuery'
import { ResultPage } from '@/providers/common/resultPage'
import { extractRichSqlError } from '@/providers/common/richSqlError'
import { RowCounting } from '@/providers/common/rowCounting'
import {
  beginsTransaction,
  describeLostTransaction,
  ROLLED_BACK,
  startsWithCommit,
} from '@/providers/common/transactionText'
import type { QueryRequest } from '@/shared/data/queryRequest'
import type { ResultSet } from '@/shared/data/queryResult'
import type { ServerSession } from './serverSession'
import { type StatementResult, streamRows } from './streamRows'
import { nameType } from './typeNames'

/** Runs the text; each of its statements gives one result. */
const readResultSets = async (
  session: ServerSession,
  request: QueryRequest,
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

  const results = await session.send((client) =>
    streamRows(client, request.sql, (values, result) => {
      const page = findPage(result)
      page.add(() => values)
      // To stop a statement of a transaction would end all of it.
      if (!session.isInTransaction) counting.watch(page)
    }),
  )
  return results.map((result) => {
    const resultSet = findPage(result).finish()
    const { fields, rowCount } = result
    return fields.length || rowCount === null ? resultSet : { ...resultSet, affectedRows: rowCount }
  })
}

const STAYS_FAILED = 'The open transaction has failed and takes no more statements: run ROLLBACK to end it.'
const NOT_COMMITTED = 'Nothing was committed: the transaction had failed, and its changes were rolled back.'

export const runSql = async (
  session: ServerSession,
  request: QueryRequest,
  onStart: (pid: number) => void,
  stop: () => Promise<unknown>,
): Promise<QueryOutput> => {
  const { sql } = request
  const { isInTransaction: wasOpen, hasFailedTransaction: hadFailed } = session
  const messages: string[] = []
  const addNotice = ({ message }: { message?: string }) => {
    if (message) messages.push(message)
  }
  let sentSql = ''
  const counting = new RowCounting(sql, 'postgres', stop)

  const explain = async (error: unknown): Promise<string> => {
    const text = extractRichSqlError(error)
    await session.catchUp()
    if (session.isLost) {
      if (!wasOpen && !beginsTransaction(sentSql, 'postgres')) return text
      const loss = describeLostTransaction(sentSql, 'postgres')
      return /timeout|timed out/.test(text) ? `${text}\n${loss}` : loss
    }
    if (!session.hasFailedTransaction) return text
    // Ended here, it would let the user's next statements be committed one by one.
    if (wasOpen) return `${text}\n${STAYS_FAILED}`
    await session.rollBack()
    messages.push(ROLLED_BACK)
    return text
  }

  session.client.on('notice', addNotice)
  try {
    const pid = await session.readPid()
    if (pid) onStart(pid)
    sentSql = sql
    const resultSets = await readResultSets(session, request, counting)
    // The server takes this COMMIT for a ROLLBACK, and answers as if all were well.
    if (hadFailed && startsWithCommit(sql, 'postgres')) return { resultSets, messages, error: NOT_COMMITTED }
    return { resultSets, messages }
  } catch (error) {
    const uncounted = await counting.end()
    if (uncounted) return { resultSets: [uncounted], messages }
    return { resultSets: [], messages, error: await explain(error) }
  } finally {
    await counting.end()
    session.client.off('notice', addNotice)
  }
}
