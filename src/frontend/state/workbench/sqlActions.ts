import type { ActionGroup } from './actionGroup'
import { notBuilt } from './notBuilt'
import type { SqlActions } from './workbenchActions'

export const createSqlActions: ActionGroup<SqlActions> = () => ({
  createSqlTab: notBuilt('createSqlTab'),
  openNewObjectDdlTab: notBuilt('openNewObjectDdlTab'),
  closeSqlTab: notBuilt('closeSqlTab'),
  setActiveSqlTab: notBuilt('setActiveSqlTab'),
  updateSqlTabContent: notBuilt('updateSqlTabContent'),
  setActiveResultSetIndex: notBuilt('setActiveResultSetIndex'),
  setSqlTabResultsMaximized: notBuilt('setSqlTabResultsMaximized'),
  setSqlTabResultsGridState: notBuilt('setSqlTabResultsGridState'),
  setSqlTabMaxRows: notBuilt('setSqlTabMaxRows'),
  runSqlInTab: notBuilt('runSqlInTab'),
  cancelSqlInTab: notBuilt('cancelSqlInTab'),
  dismissDestructivePrompt: notBuilt('dismissDestructivePrompt'),
  dismissParameterPrompt: notBuilt('dismissParameterPrompt'),
})
