import type { StoreApi } from 'zustand'
import type { WorkbenchStore } from '@/frontend/state/workbench/actionGroup'

/** A user who leaves the home view while another connection is being opened stays on the open one. */
export const keepLastChoice = (store: Pick<StoreApi<WorkbenchStore>, 'subscribe'>) =>
  store.subscribe((state, before) => {
    const { activeView, activeConnectionId, connectingId, stayOnConnection } = state
    const returns = before.activeView === 'home' && activeView !== 'home'
    if (returns && connectingId !== null && activeConnectionId !== null) stayOnConnection()
  })
