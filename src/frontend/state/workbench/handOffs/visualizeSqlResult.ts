/*
 * Hands a SQL tab's rows to openInInsights with the statement that last ran, or the tab's present
 * text if there is none. Connection, dialect and ownSession come from the result, so they describe
 * where the rows were read.
 */
import type { SqlTab } from '@/frontend/state/workbench/sql/sqlTab'
import { useWorkbenchStore } from '@/frontend/state/workbench/workbenchStore'
import type { ResultSet } from '@/shared/data/queryResult'
import { withoutSqlSuffix } from '@/shared/queries/withoutSqlSuffix'

/** A new insight on rows that a SQL tab shows. */
export const visualizeSqlResult = (tab: SqlTab, resultSet: ResultSet): void => {
  const { title, lastExecutedSql, lastExecutedWith: given, result } = tab
  const { resultSets = [] } = result ?? {}
  // With three sets, the second gives 1; a single set gives undefined. indexOf compares by
  // identity, so resultSet must be the very object in the tab's result.
  const resultSetIndex = resultSets.length > 1 ? resultSets.indexOf(resultSet) : undefined
  void useWorkbenchStore.getState().openInInsights({
    source: { kind: 'sql', sql: lastExecutedSql?.trim() || tab.sql, title, given, resultSetIndex },
    resultSet,
    executionTimeMs: result?.executionTimeMs,
    ownSession: result?.ownSession,
    name: withoutSqlSuffix(title),
    connectionId: result?.connectionId,
    dialect: result?.dialect,
  })
}
