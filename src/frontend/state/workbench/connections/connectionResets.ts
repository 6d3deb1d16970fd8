import { useInsightsStore } from '@/frontend/insights/insightsStore'
import { workbench } from '@/frontend/shell/workbench'
import type { GetWorkbench, SetWorkbench } from '@/frontend/state/workbench/actionGroup'
import { leaveSqlTabs } from '@/frontend/state/workbench/sql/leaveSqlTabs'
import { createInitialWorkspaceTabs, OVERVIEW_TAB_ID } from '@/frontend/state/workbench/tabs/overviewTab'
import type { ConnectionMode, WorkbenchState } from '@/frontend/state/workbench/workbenchState'
import { closeFloatingLayers } from '@/frontend/ui/overlay/layers'
import { useWorksheetStore } from '@/frontend/worksheets/worksheetStore'
import type { SchemaCatalog } from '@/shared/data/schemaCatalog'

/** The connection that the workspace belongs to from now on. */
export type NextConnection =
  | { kind: 'live'; connectionId: string; catalog: SchemaCatalog }
  | { kind: 'offline'; connectionId: string; mode: Extract<ConnectionMode, 'needs_auth' | 'missing_file'> }
  | { kind: 'none' }

/** What belongs to one connection. The wizard's canvas outlives it. */
const emptyWorkspace = () => ({
  catalogLoading: false,
  selectedTable: null,
  selectedRoutine: null,
  activeTabId: OVERVIEW_TAB_ID,
  tabMru: [OVERVIEW_TAB_ID],
  pendingTabClosePrompt: null,
  tableGridSessions: {},
  gridTable: null,
  gridResult: null,
  gridFilter: '',
  gridLoading: false,
  gridError: null,
  destructivePrompt: null,
  parameterPrompt: null,
  savedQueries: [],
  savedWorksheets: [],
  activeWorksheetId: null,
  wizardSavedQueryId: null,
  wizardSourceSqlTabId: null,
  wizardConnectionId: null,
  wizardDirty: false,
  wizardInlineResult: null,
  wizardRunning: false,
})

const connectionFields = (next: NextConnection) => {
  switch (next.kind) {
    case 'live':
      return {
        activeConnectionId: next.connectionId,
        connectionMode: 'connected',
        connectingId: null,
        catalog: next.catalog,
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
    case 'none':
      return {
        activeConnectionId: null,
        connectionMode: 'disconnected',
        catalog: null,
        activeView: 'home',
      } as const
  }
}

/** Stops the load of a table's page in the back end; its reply is left out. */
export const cancelTablePreview = (set: SetWorkbench, get: GetWorkbench): void => {
  const { activeGridPreviewQueryId, activeGridPreviewConnectionId, activeConnectionId } = get()
  const connectionId = activeGridPreviewConnectionId ?? activeConnectionId
  if (activeGridPreviewQueryId && connectionId) {
    workbench.query.cancel(connectionId, activeGridPreviewQueryId).catch(() => {})
  }
  set({
    activeGridPreviewQueryId: null,
    activeGridPreviewConnectionId: null,
    gridPreviewRequestSeq: get().gridPreviewRequestSeq + 1,
  })
}

/**
 * The one road from a connection to the next, or to none. Nothing of the old one stays in view, and no reply that
 * was asked for under it is stored any more.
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
  const { connectionEpoch, pendingTabClosePrompt } = get()
  const { sqlTabs, tabs } = leaveSqlTabs(get())
  set({
    ...emptyWorkspace(),
    sqlTabs,
    workspaceTabs: [...createInitialWorkspaceTabs(), ...tabs],
    ...connectionFields(next),
    connectionEpoch: connectionEpoch + 1,
    ...alongside,
  })
  pendingTabClosePrompt?.onAnswer?.(false)
}
