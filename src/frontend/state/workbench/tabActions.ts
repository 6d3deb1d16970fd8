import type { ActionGroup } from './actionGroup'
import { notBuilt } from './notBuilt'
import type { TabActions } from './workbenchActions'

export const createTabActions: ActionGroup<TabActions> = () => ({
  openLibraryTab: notBuilt('openLibraryTab'),
  activateWorkspaceTab: notBuilt('activateWorkspaceTab'),
  promoteWorkspaceTab: notBuilt('promoteWorkspaceTab'),
  setTableTabDirty: notBuilt('setTableTabDirty'),
  dismissPendingTabClose: notBuilt('dismissPendingTabClose'),
  confirmDiscardAndCloseTabs: notBuilt('confirmDiscardAndCloseTabs'),
  confirmSaveAndCloseTabs: notBuilt('confirmSaveAndCloseTabs'),
  closeWorkspaceTab: notBuilt('closeWorkspaceTab'),
  closeOtherWorkspaceTabs: notBuilt('closeOtherWorkspaceTabs'),
  closeWorkspaceTabsToRight: notBuilt('closeWorkspaceTabsToRight'),
  closeAllWorkspaceTabs: notBuilt('closeAllWorkspaceTabs'),
  togglePinWorkspaceTab: notBuilt('togglePinWorkspaceTab'),
  reorderWorkspaceTabs: notBuilt('reorderWorkspaceTabs'),
  cycleWorkspaceTab: notBuilt('cycleWorkspaceTab'),
  duplicateWorkspaceSqlTab: notBuilt('duplicateWorkspaceSqlTab'),
  openInsightWorkspaceTab: notBuilt('openInsightWorkspaceTab'),
  syncInsightWorkspaceTab: notBuilt('syncInsightWorkspaceTab'),
  openFederationSandbox: notBuilt('openFederationSandbox'),
})
