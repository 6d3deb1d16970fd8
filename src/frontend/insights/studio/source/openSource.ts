import { findInsightScope } from '@/frontend/insights/insightScope'
import { useInsightsStore } from '@/frontend/insights/insightsStore'
import { visualizeSqlResult } from '@/frontend/state/workbench/handOffs/visualizeSqlResult'
import type { SqlDialect } from '@/shared/data/sqlDialect'
import type { StudioSource } from './studioSource'

interface Origin {
  connectionId?: string | null
  dialect?: SqlDialect
}

/** Gives the studio its rows. */
export const openSource = (source: StudioSource, origin: Origin = findInsightScope()): void => {
  // The rows may come from an earlier connection than the one that is open now.
  if (source.kind === 'result') {
    visualizeSqlResult(source.tab, source.resultSet)
    return
  }
  const { connectionId, dialect = 'sqlite' } = origin
  if (!connectionId) return
  const { openFromSavedQuery, openFromTable } = useInsightsStore.getState()
  if (source.kind === 'table') void openFromTable(connectionId, source.table, dialect)
  else void openFromSavedQuery(connectionId, source.query, dialect)
}
