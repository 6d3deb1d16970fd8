import type { StoreApi } from 'zustand'
import { useRoleStore } from '@/frontend/roles/roleStore'
import type { WorkbenchStore } from '@/frontend/state/workbench/actionGroup'
import type { RoleCapabilities } from '@/shared/roles/roleCapabilities'
import { isWorkspaceTabVisible } from '@/shared/roles/roleVisibility'
import { labelTabs } from './labelTabs'
import type { WorkspaceTab } from './workspaceTab'

/** Whether the strip has a place for the tab. */
export const isTabShown = (tab: WorkspaceTab, capabilities: RoleCapabilities): boolean =>
  tab.isRevealed === true || isWorkspaceTabVisible(tab, capabilities)

/** The quickstart and the samples also open tools that the role hides. Their tabs must show all the same. */
export const revealOpenedTabs = (store: Pick<StoreApi<WorkbenchStore>, 'subscribe' | 'setState'>) =>
  store.subscribe(({ workspaceTabs, activeTabId, activeView }, previous) => {
    if (activeTabId === previous.activeTabId && activeView === previous.activeView) return
    const tab = workspaceTabs.find(({ id }) => id === activeTabId)
    if (!tab || activeView === 'home' || isTabShown(tab, useRoleStore.getState().capabilities)) return
    store.setState({
      workspaceTabs: labelTabs(workspaceTabs, (other) => other === tab, { isRevealed: true }),
    })
  })
