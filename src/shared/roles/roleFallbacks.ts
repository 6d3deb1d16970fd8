import type { LibraryViewCategory } from '@/shared/library/libraryCategory'
import type { RoleCapabilities, RoleCapabilityKey } from './roleCapabilities'
import { isLibraryCategoryVisibleForCapabilities, isViewAllowedForCapabilities } from './roleVisibility'
import type { WorkbenchView } from './workspaceParts'
import type { WorkspaceRole } from './workspaceRole'

export type NewTabAction = 'sql' | 'insight' | 'wizard' | 'worksheet'

const NEEDED: Record<NewTabAction, RoleCapabilityKey> = {
  sql: 'showSqlEditor',
  insight: 'showInsights',
  wizard: 'showBrackwell',
  worksheet: 'showWorksheets',
}

/** With all four tools off this names a hidden one, and the new-tab button does nothing. */
export const getDefaultNewTabAction = (role: WorkspaceRole, capabilities: RoleCapabilities): NewTabAction => {
  const order: NewTabAction[] =
    role === 'analyst' ? ['insight', 'wizard', 'sql', 'worksheet'] : ['sql', 'insight', 'wizard', 'worksheet']
  return order.find((action) => capabilities[NEEDED[action]]) ?? (role === 'analyst' ? 'wizard' : 'sql')
}

/** Returns the explorer even while a hidden routine is selected: the caller clears that selection. */
export const getFallbackActiveView = (
  currentView: WorkbenchView,
  _role: WorkspaceRole,
  capabilities: RoleCapabilities,
  hasSelectedRoutine = false,
): WorkbenchView =>
  isViewAllowedForCapabilities(currentView, hasSelectedRoutine, capabilities) ? currentView : 'explorer'

export const getFallbackLibraryCategory = (
  category: LibraryViewCategory,
  capabilities: RoleCapabilities,
): LibraryViewCategory =>
  isLibraryCategoryVisibleForCapabilities(category, capabilities) ? category : 'tables'
