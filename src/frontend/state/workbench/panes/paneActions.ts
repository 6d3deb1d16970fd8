/*
 * Shows and hides the sidebar and the assistant's drawer, switches presenting on and off, and
 * passes a prompt to the drawer.
 */
import type { ActionGroup } from '@/frontend/state/workbench/actionGroup'
import type { PaneActions } from '@/frontend/state/workbench/workbenchActions'
import { saveWorkbenchPanesState, type WorkbenchPanes } from './panes'
import { transitionPresentMode } from './presentMode'

export const createPaneActions: ActionGroup<PaneActions> = (set, get) => {
  /** What is shown and hidden while presenting is not remembered. */
  const change = (panes: Partial<WorkbenchPanes>) => {
    set(panes)
    // Read after set, so the saved panes include the change just made.
    if (!get().presentMode) saveWorkbenchPanesState(get())
  }

  return {
    toggleSidebar: () => change({ sidebarCollapsed: !get().sidebarCollapsed }),
    setSidebarCollapsed: (sidebarCollapsed) => change({ sidebarCollapsed }),
    togglePresentMode: () => get().setPresentMode(!get().presentMode),
    // Goes around change, so the switch itself saves nothing.
    setPresentMode: (on) => set(transitionPresentMode(get(), on)),
    toggleAiDrawer: () => change({ aiDrawerOpen: !get().aiDrawerOpen }),
    setAiDrawerOpen: (aiDrawerOpen) => change({ aiDrawerOpen }),
    askAiWithPrompt: (pendingAiPrompt) => {
      change({ aiDrawerOpen: true })
      // Kept apart from change because a prompt is no pane setting; it waits here until
      // consumePendingAiPrompt clears it.
      set({ pendingAiPrompt })
    },
    consumePendingAiPrompt: () => set({ pendingAiPrompt: null }),
  }
}
