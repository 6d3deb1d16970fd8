import type { StoreApi } from 'zustand'
import type { WorkbenchStore } from '@/frontend/state/workbench/actionGroup'

/** Whichever way the user goes back from the home view, he has chosen the connection that is open there. */
export const keepLastChoice = (store: Pick<StoreApi<WorkbenchStore>, 'subscribe'>) =>
  store.subscribe((state, before) => {
    const { activeView, activeConnectionId, connectingId, stayOnConnection } = state
    const returns = before.activeView === 'home' && activeView !== 'home'
    if (returns && connectingId !== null && activeConnectionId !== null) stayOnConnection()
  })
