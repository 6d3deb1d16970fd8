/*
 * Fills the pane actions with placeholders that throw the action's own name when called. Creating
 * the group throws nothing, so a store can still be built with it.
 */
import type { ActionGroup } from './actionGroup'
import { notBuilt } from './notBuilt'
import type { PaneActions } from './workbenchActions'

export const createPaneActions: ActionGroup<PaneActions> = () => ({
  toggleSidebar: notBuilt('toggleSidebar'),
  setSidebarCollapsed: notBuilt('setSidebarCollapsed'),
  togglePresentMode: notBuilt('togglePresentMode'),
  setPresentMode: notBuilt('setPresentMode'),
  toggleAiDrawer: notBuilt('toggleAiDrawer'),
  setAiDrawerOpen: notBuilt('setAiDrawerOpen'),
  askAiWithPrompt: notBuilt('askAiWithPrompt'),
  consumePendingAiPrompt: notBuilt('consumePendingAiPrompt'),
})
