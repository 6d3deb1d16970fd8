/*
 * Passes an outcome on to other parts of the workbench: to a new insight, to the export dialog or
 * back into a run. What ran is taken from the outcome, while titles come from the tab that is in
 * view at the time of the call.
 */
import type { GridExportPayload } from '@/frontend/grids/sqlResultsGridProps'
import { shownSqlTab } from '@/frontend/state/workbench/sql/shownSqlTab'
import { useWorkbenchStore } from '@/frontend/state/workbench/workbenchStore'
import type { ResultSet } from '@/shared/data/queryResult'
import { withoutSqlSuffix } from '@/shared/queries/withoutSqlSuffix'
import type { Outcome } from './useOutcome'

/** A new insight on the rows at hand. */
export const visualize = ({ executedSql: sql, result }: Outcome, resultSet: ResultSet): void => {
  const state = useWorkbenchStore.getState()
  const { title } = shownSqlTab(state)
  // The result can be missing here; the insight then gets no time, connection or dialect.
  void state.openInInsights({
    source: { kind: 'sql', sql, title },
    resultSet,
    executionTimeMs: result?.executionTimeMs,
    name: withoutSqlSuffix(title),
    connectionId: result?.connectionId,
    dialect: result?.dialect,
  })
}

export const exportRows = ({ executedSql: sql, result }: Outcome, rows: GridExportPayload): void => {
  // Without a result there is no connection to export from.
  if (!result) return
  const state = useWorkbenchStore.getState()
  const tableName = withoutSqlSuffix(shownSqlTab(state).title)
  state.openExportModal({ connectionId: result.connectionId, tableName, sql, ...rows })
}

/**
 * A selection is run again by its own text; undefined stands for the text of the tab.
 */
export const rerun = ({ tabId, executedSql, ranSelection }: Outcome): void => {
  void useWorkbenchStore.getState().runSqlInTab(tabId, ranSelection ? executedSql : undefined)
}
