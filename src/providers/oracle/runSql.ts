import type { QueryOutput } from '@/providers/common/answerQuery'
import { arrayRowsToObjects } from '@/providers/common/cellValues'
import { applyRowPagination } from '@/providers/common/pagination'
import { disambiguateColumnNames } from '@/providers/common/resultColumns'
import { extractRichSqlError } from '@/providers/common/richSqlError'
import type { QueryRequest } from '@/shared/data/queryRequest'
import type { ResultSet } from '@/shared/data/queryResult'
import type { ServerAnswer, ServerSession } from './client/serverSession'
import { prepareStatement } from './prepareStatement'

const describeResult = ({ columns, rows, affectedRows }: ServerAnswer, request: QueryRequest): ResultSet => {
  const names = disambiguateColumnNames(columns.map(({ name }, index) => name || `column_${index + 1}`))
  const described = columns.map(({ dataType = 'VARCHAR2', nullable }, index) => ({
    name: names[index] ?? '',
    dataType,
    nullable,
  }))
  const resultSet = applyRowPagination(arrayRowsToObjects(names, rows), described, request)
  return columns.length || affectedRows === undefined ? resultSet : { ...resultSet, affectedRows }
}

/** What the statement changes is committed with it. */
export const runSql = async (session: ServerSession, request: QueryRequest): Promise<QueryOutput> => {
  try {
    const answer = await session.execute(prepareStatement(request.sql), { autoCommit: true })
    return {
      resultSets: [describeResult(answer, request)],
      ...(answer.warning ? { messages: [answer.warning] } : {}),
    }
  } catch (error) {
    return { resultSets: [], error: extractRichSqlError(error) }
  }
}
