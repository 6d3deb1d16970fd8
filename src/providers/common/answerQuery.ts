/*
 * Turns the bare output of a run into a full result. The id is settled before the run starts, so
 * the callback and the result carry the same one. If the run rejects, there is no result.
 */
import { randomUUID } from 'node:crypto'
import type { QueryRequest } from '@/shared/data/queryRequest'
import type { QueryResult } from '@/shared/data/queryResult'
import type { SqlDialect } from '@/shared/data/sqlDialect'

/**
 * A blank id counts as none; any other is kept as it is, outer spaces included.
 */
const makeQueryId = (queryId?: string): string => (queryId?.trim() ? queryId : randomUUID())

export type QueryOutput = Pick<
  QueryResult,
  'resultSets' | 'messages' | 'error' | 'stoppedAt' | 'ownSession' | 'isUncommitted'
>

/** Runs the request under its id, takes the time, and adds the fields that every result has. */
export const answerQuery = async (
  request: QueryRequest,
  dialect: SqlDialect,
  run: (queryId: string) => Promise<QueryOutput>,
): Promise<QueryResult> => {
  const { connectionId, sql } = request
  const queryId = makeQueryId(request.queryId)
  const started = performance.now()
  const output = await run(queryId)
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
