/*
 * Opens an explorer item in the way its kind calls for: in a tab or grid, by selecting a routine,
 * or by connecting to a local file. Promises are dropped on purpose with `void`, so a caller can't
 * wait for the opening.
 */
import { currentSource } from '@/frontend/explorer/currentSource'
import type { ExplorerItem } from '@/frontend/explorer/items/explorerItem'
import { useWorkbenchStore } from '@/frontend/state/workbench/workbenchStore'

/** What a double click does. */
export const openItem = (item: ExplorerItem): void => {
  const {
    openSavedQuery,
    openSavedInsightInTab,
    openSavedWorksheet,
    openTableGrid,
    selectRoutine,
    connectToProfile,
  } = useWorkbenchStore.getState()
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
      return void connectToProfile(item.fileConn.id)
    // Takes the kinds left over, which must all carry a `routine`; a new kind without one needs
    // its own case above.
    default:
      selectRoutine(item.routine)
  }
}
