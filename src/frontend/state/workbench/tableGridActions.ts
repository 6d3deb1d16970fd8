/*
 * Fills the table grid action group with placeholders, handing notBuilt the name of the action
 * that each one stands for. It takes neither set nor get, so building the group neither reads nor
 * changes the store.
 */
import type { ActionGroup } from './actionGroup'
import { notBuilt } from './notBuilt'
import type { TableGridActions } from './workbenchActions'

export const createTableGridActions: ActionGroup<TableGridActions> = () => ({
  openTableGrid: notBuilt('openTableGrid'),
  cancelTableGridLoading: notBuilt('cancelTableGridLoading'),
  setTableTabSubView: notBuilt('setTableTabSubView'),
  setUnsavedRowChanges: notBuilt('setUnsavedRowChanges'),
  patchTableGridCells: notBuilt('patchTableGridCells'),
  appendTableGridRow: notBuilt('appendTableGridRow'),
  removeTableGridRow: notBuilt('removeTableGridRow'),
  setGridLimit: notBuilt('setGridLimit'),
  setGridPage: notBuilt('setGridPage'),
  setGridSort: notBuilt('setGridSort'),
  setGridFilter: notBuilt('setGridFilter'),
})
