import type { QueryOutput } from '@/providers/common/answerQuery'
import { ResultPage } from '@/providers/common/resultPage'
import { extractRichSqlError } from '@/providers/common/richSqlError'
import type { QueryRequest } from '@/shared/data/queryRequest'
import type { ResultSet } from '@/shared/data/queryResult'
import type { ServerSession } from './serverSession'
import { type StatementResult, streamRows } from './streamRows'
import { nameType } from './typeNames'

/** Runs the text; each of its statements gives one result. */
const readResultSets = async (session: ServerSession, request: QueryRequest): Promise<ResultSet[]> => {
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
    streamRows(client, request.sql, (values, result) => findPage(result).add(() => values)),
  )
  return results.map((result) => {
    const resultSet = findPage(result).finish()
    const { fields, rowCount } = result
    return fields.length || rowCount === null ? resultSet : { ...resultSet, affectedRows: rowCount }
  })
}

export const runSql = async (
  session: ServerSession,
  request: QueryRequest,
  onStart: (pid: number) => void,
): Promise<QueryOutput> => {
  const messages: string[] = []
  const addNotice = ({ message }: { message?: string }) => {
    if (message) messages.push(message)
  }
  session.client.on('notice', addNotice)
  try {
    const pid = await session.readPid()
    if (pid) onStart(pid)
    return { resultSets: await readResultSets(session, request), messages }
  } catch (error) {
    if (await session.endFailedTransaction()) messages.push('The open transaction was rolled back.')
    return { resultSets: [], messages, error: extractRichSqlError(error) }
  } finally {
    session.client.off('notice', addNotice)
  }
}
