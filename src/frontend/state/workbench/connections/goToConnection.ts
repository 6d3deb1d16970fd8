import { useWorkbenchStore } from '@/frontend/state/workbench/workbenchStore'

/** The active one is only shown: connecting anew would reset its workspace. */
export const goToConnection = (id: string): void => {
  const { activeConnectionId, connectingId, setActiveView, connectToProfile } = useWorkbenchStore.getState()
  if (id === activeConnectionId) setActiveView('explorer')
  else if (id !== connectingId) void connectToProfile(id)
}
