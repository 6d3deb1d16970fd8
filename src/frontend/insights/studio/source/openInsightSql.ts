/*
 * Opens a new SQL tab with the working insight's statement, or shows a toast if there is none.
 * Without a draft it does nothing.
 */
import { getPreferredRowLimit } from '@/frontend/common/preferredRowLimit'
import { useInsightsStore } from '@/frontend/insights/insightsStore'
import { showToast } from '@/frontend/shell/toasts'
import { useWorkbenchStore } from '@/frontend/state/workbench/workbenchStore'
import { federationIdOf } from '@/shared/federation/federationConnectionId'
import { getInsightDialect } from '@/shared/insights/source/getInsightDialect'
import { resolveSourceSql } from '@/shared/insights/source/resolveSourceSql'

/** The statement behind the working insight, in an editor of its own. */
export const openInsightSql = (): void => {
  const { draft, dataset } = useInsightsStore.getState()
  if (!draft) return
  const { connectionId, source, name } = draft
  const { catalog, createSqlTab } = useWorkbenchStore.getState()
  const dialect = getInsightDialect(connectionId, catalog?.dialect)
  // Prefers the SQL that the loaded dataset came with. If that is absent or blank, the statement
  // is built from the source with the preferred row limit, so it works before any rows are read.
  const sql = dataset?.resolvedSql || resolveSourceSql(source, dialect, getPreferredRowLimit())
  if (sql.trim()) createSqlTab(name || 'Insight', sql, { connectionId: federationIdOf(connectionId) })
  else showToast('No data source is selected, so there is no SQL to open.')
}
