import { splitScript } from '@/providers/common/splitScript'
import type { ReadRequest, ResultRequest } from '@/shared/data/queryRequest'
import type { QueryResult } from '@/shared/data/queryResult'
import type { ReadableSource } from './routeConnection'

/** Runs no more of a script than the query of the wanted result, where that can be told from the others. */
export const readResult = async (
  source: ReadableSource,
  { resultSetIndex, ...request }: ReadRequest & ResultRequest,
): Promise<QueryResult> => {
  if (resultSetIndex === undefined) return source.readQuery(request)
  const dialect = await source.getDialect(request.connectionId)
  // SQL Server needs no semicolons, and reads all of a text at once. Elsewhere each query has one result.
  const wanted = dialect === 'tsql' ? undefined : splitScript(request.sql, dialect)[resultSetIndex]
  if (wanted) return source.readQuery({ ...request, sql: wanted.text })
  const result = await source.readQuery(request)
  return { ...result, resultSets: result.resultSets.slice(resultSetIndex, resultSetIndex + 1) }
}
