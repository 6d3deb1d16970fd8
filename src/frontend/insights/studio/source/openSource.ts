import { findInsightScope } from '@/frontend/insights/insightScope'
import { useInsightsStore } from '@/frontend/insights/insightsStore'
import type { SqlDialect } from '@/shared/data/sqlDialect'
import { withoutSqlSuffix } from '@/shared/queries/withoutSqlSuffix'
import type { StudioSource } from './studioSource'

interface Origin {
  connectionId?: string | null
  dialect?: SqlDialect
}

/** Gives the studio its rows. */
export const openSource = (source: StudioSource, origin: Origin = findInsightScope()): void => {
  const { openFromSavedQuery, openFromTable, openFromResultSet } = useInsightsStore.getState()
  const { dialect = 'sqlite' } = origin
  // The rows may come from an earlier connection than the one that is open now.
  const connectionId = source.kind === 'result' ? source.tab.result?.connectionId : origin.connectionId
  if (!connectionId) return
  switch (source.kind) {
    case 'table':
      void openFromTable(connectionId, source.table, dialect)
      return
    case 'savedQuery':
      void openFromSavedQuery(connectionId, source.query, dialect)
      return
    case 'result': {
      const { tab, resultSet } = source
      const { title, lastExecutedSql: sql = tab.sql, lastExecutedWith: given, result } = tab
      const name = withoutSqlSuffix(title)
      void openFromResultSet(
        connectionId,
        { kind: 'sql', sql, title, given },
        resultSet,
        result?.executionTimeMs,
        name,
      )
    }
  }
}
