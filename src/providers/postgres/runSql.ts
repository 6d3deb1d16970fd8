import type { QueryArrayResult } from 'pg'
import type { QueryOutput } from '@/providers/common/answerQuery'
import { arrayRowsToObjects } from '@/providers/common/cellValues'
import { applyRowPagination } from '@/providers/common/pagination'
import { disambiguateColumnNames } from '@/providers/common/resultColumns'
import { extractRichSqlError } from '@/providers/common/richSqlError'
import type { QueryRequest } from '@/shared/data/queryRequest'
import type { ResultSet } from '@/shared/data/queryResult'
import type { ServerSession } from './serverSession'
import { nameType } from './typeNames'

const describeResult = ({ fields, rows, rowCount }: QueryArrayResult, request: QueryRequest): ResultSet => {
  const names = disambiguateColumnNames(fields.map(({ name }, index) => name || `column_${index + 1}`))
  const columns = names.map((name, index) => ({
    name,
    dataType: nameType(fields[index]?.dataTypeID),
    nullable: true,
  }))
  const resultSet = applyRowPagination(arrayRowsToObjects(names, rows), columns, request)
  return columns.length || rowCount === null ? resultSet : { ...resultSet, affectedRows: rowCount }
}

/** Runs the text as one request; each of its statements gives one result. */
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
    const results = await session.send((client) => client.query({ text: request.sql, rowMode: 'array' }))
    // The client gives a list when the text held several statements.
    return { resultSets: [results].flat().map((result) => describeResult(result, request)), messages }
  } catch (error) {
    if (await session.endFailedTransaction()) messages.push('The open transaction was rolled back.')
    return { resultSets: [], messages, error: extractRichSqlError(error) }
  } finally {
    session.client.off('notice', addNotice)
  }
}
