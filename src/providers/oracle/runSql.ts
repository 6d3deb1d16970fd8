import type { QueryOutput } from '@/providers/common/answerQuery'
import { ResultPage } from '@/providers/common/resultPage'
import { extractRichSqlError } from '@/providers/common/richSqlError'
import type { QueryRequest } from '@/shared/data/queryRequest'
import type { ServerSession } from './client/serverSession'
import { prepareStatement } from './prepareStatement'

export const runSql = async (session: ServerSession, request: QueryRequest): Promise<QueryOutput> => {
  const pages: ResultPage[] = []
  try {
    const { affectedRows, warning } = await session.run(prepareStatement(request.sql), (columns) => {
      const described = columns.map(({ dataType = 'VARCHAR2', ...column }) => ({ ...column, dataType }))
      const page = new ResultPage(described, request)
      pages.push(page)
      return (values) => page.add(() => values)
    })
    const resultSet = pages[0]?.finish() ?? {
      ...new ResultPage([], request).finish(),
      ...(affectedRows === undefined ? {} : { affectedRows }),
    }
    return { resultSets: [resultSet], ...(warning ? { messages: [warning] } : {}) }
  } catch (error) {
    return { resultSets: [], error: extractRichSqlError(error) }
  }
}
