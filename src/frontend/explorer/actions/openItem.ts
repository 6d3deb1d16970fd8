import { currentSource } from '@/frontend/explorer/currentSource'
import type { ExplorerItem } from '@/frontend/explorer/items/explorerItem'
import { isHere } from '@/frontend/shell/coming'
import { isWizardSavedQuery } from '@/frontend/state/workbench/savedQueries/isWizardSavedQuery'
import { useWorkbenchStore } from '@/frontend/state/workbench/workbenchStore'
import type { SavedQuery } from '@/shared/queries/savedQuery'

/** Whether a saved query belongs to the query wizard rather than the SQL editor. */
export const isVisualQuery = (query: SavedQuery): boolean => isHere('wizard') && isWizardSavedQuery(query)

export const openSavedQuery = (query: SavedQuery, run = false): Promise<void> =>
  useWorkbenchStore.getState().openSavedQuery(query, run, isHere('wizard') ? undefined : 'sql')

/** What a double click does. */
export const openItem = (item: ExplorerItem): void => {
  const { openSavedInsightInTab, openSavedWorksheet, openTableGrid, selectRoutine, connectToProfile } =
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
      return void connectToProfile(item.fileConn.id)
    default:
      selectRoutine(item.routine)
  }
}
