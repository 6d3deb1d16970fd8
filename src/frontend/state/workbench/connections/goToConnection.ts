import { useWorkbenchStore } from '@/frontend/state/workbench/workbenchStore'

/** The active one is only shown: connecting anew would reset its workspace. */
export const goToConnection = (id: string): void => {
  const { activeConnectionId, connectingId, setActiveView, connectToProfile, stayOnConnection } =
    useWorkbenchStore.getState()
  if (id === activeConnectionId) {
    stayOnConnection()
    setActiveView('explorer')
  } else if (id !== connectingId) void connectToProfile(id)
}
