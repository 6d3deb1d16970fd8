/*
 * Moves the workspace from one connection to the next, or to none. It first winds down the table
 * preview, the floating layers and the worksheet and insights stores, which have resets of their
 * own. One store update then lays the empty workspace, what leaveSqlTabs hands on and the fields
 * of the next connection over each other.
 */
import { useInsightsStore } from '@/frontend/insights/insightsStore'
import type { GetWorkbench, SetWorkbench } from '@/frontend/state/workbench/actionGroup'
import { leaveSqlTabs } from '@/frontend/state/workbench/sql/leaveSqlTabs'
import { cancelTablePreview } from '@/frontend/state/workbench/tableGrid/cancelTablePreview'
import { createInitialWorkspaceTabs } from '@/frontend/state/workbench/tabs/workspaceTab'
import type { ConnectionMode, WorkbenchState } from '@/frontend/state/workbench/workbenchState'
import { closeFloatingLayers } from '@/frontend/ui/overlay/layers'
import { useWorksheetStore } from '@/frontend/worksheets/worksheetStore'
import type { SchemaCatalog } from '@/shared/data/schemaCatalog'
import { blankWizardIr } from '@/shared/designer/defaultWizardIr'
import { EMPTY_WORKSPACE } from './emptyWorkspace'

/** The connection that the workspace belongs to from now on. */
type NextConnection =
  | { kind: 'live'; connectionId: string; catalog: SchemaCatalog }
  | { kind: 'offline'; connectionId: string; mode: Extract<ConnectionMode, 'needs_auth' | 'missing_file'> }
  | { kind: 'none' }

const connectionFields = (next: NextConnection) => {
  switch (next.kind) {
    case 'live':
      // The wizard's blank query depends on the catalog's dialect, so this wizardIr replaces the
      // one from EMPTY_WORKSPACE, which is spread earlier.
      return {
        activeConnectionId: next.connectionId,
        connectionMode: 'connected',
        connectingId: null,
        catalog: next.catalog,
        wizardIr: blankWizardIr(next.catalog.dialect),
        activeView: 'explorer',
      } as const
    case 'offline':
      return {
        activeConnectionId: next.connectionId,
        connectionMode: next.mode,
        connectingId: null,
        catalog: null,
        activeView: 'explorer',
      } as const
    // Unlike the other two cases, this leaves connectingId alone, so a connect still under way
    // keeps its mark unless alongside sets it.
    case 'none':
      return {
        activeConnectionId: null,
        connectionMode: 'disconnected',
        catalog: null,
        activeView: 'home',
      } as const
  }
}

/**
 * Every change of connection goes through here. Nothing of the old connection stays in view, and late replies
 * to its requests are dropped.
 */
export const resetWorkspace = (
  next: NextConnection,
  set: SetWorkbench,
  get: GetWorkbench,
  alongside: Partial<WorkbenchState> = {},
): void => {
  cancelTablePreview(set, get)
  closeFloatingLayers()
  useWorksheetStore.getState().resetForDisconnect()
  useInsightsStore.getState().resetForDisconnect()
  // Read before the update below, which sets pendingTabClosePrompt to null.
  const { connectionEpoch, pendingTabClosePrompt } = get()
  const { sqlTabs, tabs } = leaveSqlTabs(get())
  // Later spreads win, so alongside can override any field. Raising the epoch, say from 4 to 5,
  // makes every check that watchConnection made at 4 return false.
  set({
    ...EMPTY_WORKSPACE,
    sqlTabs,
    workspaceTabs: [...createInitialWorkspaceTabs(), ...tabs],
    ...connectionFields(next),
    connectionEpoch: connectionEpoch + 1,
    ...alongside,
  })
  // Whoever waits on the prompt hears no only once the new workspace is in place.
  pendingTabClosePrompt?.change?.onAnswer(false)
}
