import type { GridExportPayload } from '@/frontend/grids/sqlResultsGridProps'
import { shownSqlTab } from '@/frontend/sqlEditor/shownSqlTab'
import { useWorkbenchStore } from '@/frontend/state/workbench/workbenchStore'
import type { ResultSet } from '@/shared/data/queryResult'
import { withoutSqlSuffix } from '@/shared/queries/withoutSqlSuffix'
import type { Outcome } from './useOutcome'

/** A new insight on the rows at hand. */
export const visualize = ({ executedSql: sql, result }: Outcome, resultSet: ResultSet): void => {
  const { openInInsights, ...state } = useWorkbenchStore.getState()
  const tab = shownSqlTab(state)
  void openInInsights({
    source: { kind: 'sql', sql, title: tab.title },
    resultSet,
    executionTimeMs: result?.executionTimeMs,
    name: withoutSqlSuffix(tab.title),
    connectionId: result?.connectionId,
    dialect: result?.dialect,
  })
}

export const exportRows = ({ executedSql: sql }: Outcome, rows: GridExportPayload): void => {
  const { openExportModal, ...state } = useWorkbenchStore.getState()
  openExportModal({ tableName: withoutSqlSuffix(shownSqlTab(state).title), sql, ...rows })
}

export const rerun = ({ tabId, executedSql, ranSelection }: Outcome): void => {
  void useWorkbenchStore.getState().runSqlInTab(tabId, ranSelection ? executedSql : undefined)
}
