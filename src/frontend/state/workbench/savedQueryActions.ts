/*
 * Gives the store an entry for each saved query action, every one made by `notBuilt` from the
 * action's own name, without using the store's state.
 */
import type { ActionGroup } from './actionGroup'
import { notBuilt } from './notBuilt'
import type { SavedQueryActions } from './workbenchActions'

export const createSavedQueryActions: ActionGroup<SavedQueryActions> = () => ({
  refreshSavedQueries: notBuilt('refreshSavedQueries'),
  saveSqlTab: notBuilt('saveSqlTab'),
  saveWizardQuery: notBuilt('saveWizardQuery'),
  openSavedQuery: notBuilt('openSavedQuery'),
  renameSavedQuery: notBuilt('renameSavedQuery'),
  deleteSavedQuery: notBuilt('deleteSavedQuery'),
})
