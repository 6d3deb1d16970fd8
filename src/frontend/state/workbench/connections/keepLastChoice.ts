import type { StoreApi } from 'zustand'
import type { WorkbenchStore } from '@/frontend/state/workbench/actionGroup'

/**
 * A user who leaves the home view while another connection is being opened stays on the open one, or in the
 * sandbox, which needs none.
 */
export const keepLastChoice = (store: Pick<StoreApi<WorkbenchStore>, 'subscribe'>) =>
  store.subscribe((state, before) => {
    const { activeView, activeConnectionId, connectingId, stayOnConnection } = state
    const returns = before.activeView === 'home' && activeView !== 'home'
    const hasPlace = activeConnectionId !== null || activeView === 'federation'
    if (returns && connectingId !== null && hasPlace) stayOnConnection()
  })
