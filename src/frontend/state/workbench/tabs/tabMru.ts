/*
 * Keeps the order in which tabs were used, latest first, and picks from it the tab to show under a
 * role's capabilities. Hidden or closed ids are skipped, then the last visible tab serves, and
 * finally the overview.
 */
import type { RoleCapabilities } from '@/shared/roles/roleCapabilities'
import { isTabShown } from './revealTabs'
import { OVERVIEW_TAB_ID, type WorkspaceTab } from './workspaceTab'

const MAX_MRU = 40

/**
 * Removing the id before putting it in front keeps the list free of repeats.
 */
export const pushMru = (mru: string[], tabId: string): string[] =>
  [tabId, ...mru.filter((id) => id !== tabId)].slice(0, MAX_MRU)

/** The most recently used tab that the role shows. */
export const pickNextVisibleActiveTabId = (
  tabs: WorkspaceTab[],
  mru: string[],
  capabilities: RoleCapabilities,
): string => {
  const visible = tabs.filter((tab) => isTabShown(tab, capabilities))
  return (
    mru.find((id) => visible.some((tab) => tab.id === id)) ??
    visible.findLast((tab) => tab.kind !== 'overview')?.id ??
    OVERVIEW_TAB_ID
  )
}
