import type { ActionGroup } from './actionGroup'
import { notBuilt } from './notBuilt'
import type { SelectionActions } from './workbenchActions'

export const createSelectionActions: ActionGroup<SelectionActions> = () => ({
  reconcileForRole: notBuilt('reconcileForRole'),
  selectTable: notBuilt('selectTable'),
  selectRoutine: notBuilt('selectRoutine'),
  clearSelection: notBuilt('clearSelection'),
  closeGrid: notBuilt('closeGrid'),
})
