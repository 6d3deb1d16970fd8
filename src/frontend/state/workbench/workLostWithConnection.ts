import { buildDefaultSalesWizardIr } from '@/shared/designer/buildDefaultSalesWizardIr'
import { holdsUnsavedWork } from './collectDirtyTabs'
import type { DirtyTabEntry } from './prompts'
import type { WorkbenchState } from './workbenchState'
import type { WorkspaceTab } from './workspaceTab'

/** The sample's ready-made canvas counts as changed from the start, and comes back with its connection. */
const isReadyMadeCanvas = ({ catalog, wizardIr }: WorkbenchState) =>
  catalog !== null && JSON.stringify(wizardIr) === JSON.stringify(buildDefaultSalesWizardIr(catalog))

const isLost = (tab: WorkspaceTab, state: WorkbenchState): tab is DirtyTabEntry => {
  // SQL texts outlive their connection.
  if (tab.kind === 'sql' || !holdsUnsavedWork(tab, state)) return false
  return tab.kind !== 'wizard' || !isReadyMadeCanvas(state)
}

/** The tabs, pinned ones too, whose unsaved work goes when the workspace turns to another connection. */
export const collectWorkLostWithConnection = (state: WorkbenchState): DirtyTabEntry[] =>
  state.workspaceTabs.filter((tab): tab is DirtyTabEntry => isLost(tab, state))
