import type { StoreApi } from 'zustand'
import type { WorkbenchActions } from './workbenchActions'
import type { WorkbenchState } from './workbenchState'

export type WorkbenchStore = WorkbenchState & WorkbenchActions

type Store = StoreApi<WorkbenchStore>
export type SetWorkbench = (
  change: Partial<WorkbenchStore> | ((state: WorkbenchStore) => Partial<WorkbenchStore>),
) => void
export type GetWorkbench = Store['getState']

/** Actions that belong together, in a file of their own. Each reads the state when it runs. */
export type ActionGroup<Actions> = (set: SetWorkbench, get: GetWorkbench) => Actions
