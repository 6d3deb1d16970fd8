import { workbench } from '@/frontend/shell/workbench'
import { recordRecentQuery } from '@/frontend/state/recentQueries'
import type { SetWorkbench } from '@/frontend/state/workbench/actionGroup'
import { readSessions } from '@/frontend/state/workbench/connections/userSessions'
import type { QueryRequest } from '@/shared/data/queryRequest'
import type { QueryResult } from '@/shared/data/queryResult'
import type { SqlDialect } from '@/shared/data/sqlDialect'
import { findLastingVariableKeys } from '@/shared/sql/parameters/findDeclaredVariableKeys'
import { findRoleRefusal } from './roleLimits'

export const newQueryId = (prefix: 'q' | 'wiz' | 'ddl'): string =>
  `${prefix}-${Date.now()}-${Math.random().toString(36).slice(2, 7).padEnd(5, '0')}`

/** Rejects what the role doesn't run. A statement that succeeds joins the connection's recent ones. */
export const executeQuery = async (
  request: QueryRequest,
  dialect: SqlDialect,
  set: SetWorkbench,
): Promise<QueryResult> => {
  const refusal = await findRoleRefusal(request.sql, { ...request, dialect })
  if (refusal !== null) throw new Error(refusal)
  const result = await workbench.query.execute(request).finally(() => void readSessions(set))
  if (result.error === undefined) {
    recordRecentQuery(request.connectionId, {
      sql: request.sql,
      executionTimeMs: result.executionTimeMs,
      rowCount: result.resultSets[0]?.rowCount ?? 0,
    })
    const assigned = findLastingVariableKeys(request.sql, dialect)
    set(({ recentQueriesVersion, sessionVariables }) => ({
      recentQueriesVersion: recentQueriesVersion + 1,
      sessionVariables: [...new Set([...sessionVariables, ...assigned])],
    }))
  }
  return result
}
