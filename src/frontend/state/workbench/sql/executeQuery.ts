import { workbench } from '@/frontend/shell/workbench'
import { recordRecentQuery } from '@/frontend/state/recentQueries'
import type { SetWorkbench } from '@/frontend/state/workbench/actionGroup'
import { readOpenTransactions } from '@/frontend/state/workbench/connections/openTransactions'
import type { QueryRequest } from '@/shared/data/queryRequest'
import type { QueryResult } from '@/shared/data/queryResult'

export const newQueryId = (prefix: 'q' | 'wiz'): string =>
  `${prefix}-${Date.now()}-${Math.random().toString(36).slice(2, 7).padEnd(5, '0')}`

/** A statement that succeeds joins the connection's recent ones. */
export const executeQuery = async (request: QueryRequest, set: SetWorkbench): Promise<QueryResult> => {
  const result = await workbench.query.execute(request).finally(() => void readOpenTransactions(set))
  if (result.error === undefined) {
    recordRecentQuery(request.connectionId, {
      sql: request.sql,
      executionTimeMs: result.executionTimeMs,
      rowCount: result.resultSets[0]?.rowCount ?? 0,
    })
    set(({ recentQueriesVersion }) => ({ recentQueriesVersion: recentQueriesVersion + 1 }))
  }
  return result
}
