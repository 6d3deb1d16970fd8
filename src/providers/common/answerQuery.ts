import { randomUUID } from 'node:crypto'
import type { QueryRequest } from '@/shared/data/queryRequest'
import type { QueryResult } from '@/shared/data/queryResult'
import type { SqlDialect } from '@/shared/data/sqlDialect'

const makeQueryId = (queryId?: string): string => (queryId?.trim() ? queryId : randomUUID())

export type QueryOutput = Pick<QueryResult, 'resultSets' | 'messages' | 'error'>

/** Ends a run before it has begun, and is told in its result like a failed statement. */
export class NotRunError extends Error {}

/** Runs the request under its id, timed, and adds to the output what every result tells. */
export const answerQuery = async (
  request: QueryRequest,
  dialect: SqlDialect,
  run: (queryId: string) => Promise<QueryOutput>,
): Promise<QueryResult> => {
  const { connectionId, sql } = request
  const queryId = makeQueryId(request.queryId)
  const started = performance.now()
  const output = await run(queryId).catch((error): QueryOutput => {
    if (error instanceof NotRunError) return { resultSets: [], error: error.message }
    throw error
  })
  return {
    queryId,
    connectionId,
    sql,
    dialect,
    ...output,
    executionTimeMs: Math.round(performance.now() - started),
    executedAt: new Date().toISOString(),
  }
}
