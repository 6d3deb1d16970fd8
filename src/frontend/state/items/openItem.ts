/*
 * Sends an item to the workbench action that fits its kind, and can also open a saved query as the
 * source of an insight. Results are discarded with void, so callers do not learn when the opening
 * is done.
 */
import { goToConnection } from '@/frontend/state/workbench/connections/goToConnection'
import { useWorkbenchStore } from '@/frontend/state/workbench/workbenchStore'
import type { SavedQuery } from '@/shared/queries/savedQuery'
import { currentSource } from './currentSource'
import type { ExplorerItem } from './explorerItem'

/** Where it is viewed or edited. */
export const openItem = (item: ExplorerItem): void => {
  const { openSavedQuery, openSavedInsightInTab, openSavedWorksheet, openTableGrid, selectRoutine } =
    useWorkbenchStore.getState()
  switch (item.kind) {
    case 'insight':
      return void openSavedInsightInTab(item.insight, currentSource().dialect)
    case 'worksheet':
      return void openSavedWorksheet(item.worksheet)
    case 'savedQuery':
      return void openSavedQuery(item.query)
    case 'table':
      return void openTableGrid(item.table)
    case 'view':
      return void openTableGrid(item.view)
    case 'localFile':
      return void goToConnection(item.fileConn.id)
    default:
      // Procedures, functions and triggers are what remains. A new kind without a routine fails
      // the type check here.
      selectRoutine(item.routine)
  }
}

export const openSavedQueryAsInsight = (savedQuery: SavedQuery): void => {
  const { id, name, sql } = savedQuery
  // The name and SQL go along as snapshots beside the id, so the source holds the text of this
  // moment even if the query is edited later.
  void useWorkbenchStore.getState().openInInsights({
    source: { kind: 'saved_query', savedQueryId: id, nameSnapshot: name, sqlSnapshot: sql },
    savedQuery,
    name,
  })
}
