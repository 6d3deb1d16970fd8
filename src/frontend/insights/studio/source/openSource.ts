import { useInsightsStore } from '@/frontend/insights/insightsStore'
import { useWorkbenchStore } from '@/frontend/state/workbench/workbenchStore'
import { withoutSqlSuffix } from '@/shared/queries/withoutSqlSuffix'
import type { StudioSource } from './studioSource'

/** Gives the studio its rows. */
export const openSource = (source: StudioSource): void => {
  const { activeConnectionId, catalog } = useWorkbenchStore.getState()
  if (!activeConnectionId) return
  const { openFromSavedQuery, openFromTable, openFromResultSet } = useInsightsStore.getState()
  const dialect = catalog?.dialect ?? 'sqlite'
  switch (source.kind) {
    case 'table':
      void openFromTable(activeConnectionId, source.table, dialect)
      return
    case 'savedQuery':
      void openFromSavedQuery(activeConnectionId, source.query, dialect)
      return
    case 'result': {
      const { tab, resultSet } = source
      const { title, lastExecutedSql: sql = tab.sql, connectionId = activeConnectionId, result } = tab
      const name = withoutSqlSuffix(title)
      void openFromResultSet(
        connectionId,
        { kind: 'sql', sql, title },
        resultSet,
        result?.executionTimeMs,
        name,
      )
    }
  }
}
