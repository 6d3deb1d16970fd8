/*
 * Supplies the list of tabs to start from: just the pinned overview, under a fixed id.
 */
import type { WorkspaceTab } from './workspaceTab'

export const OVERVIEW_TAB_ID = 'tab-overview'

export const createInitialWorkspaceTabs = (): WorkspaceTab[] => [
  { id: OVERVIEW_TAB_ID, kind: 'overview', title: 'Overview', isPinned: true },
]
