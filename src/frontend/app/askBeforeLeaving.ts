import { holdsUnsavedText } from '@/frontend/state/workbench/sqlTabList'
import { useWorkbenchStore } from '@/frontend/state/workbench/workbenchStore'
import { collectWorkLostWithConnection } from '@/frontend/state/workbench/workLostWithConnection'

const onBeforeUnload = (event: BeforeUnloadEvent) => {
  const state = useWorkbenchStore.getState()
  const holdsWork = state.sqlTabs.some(holdsUnsavedText) || collectWorkLostWithConnection(state).length > 0
  if (holdsWork) event.preventDefault()
}

/** The window closes over unsaved work only when the user says so, in the browser's own words. */
export const askBeforeLeaving = () => {
  window.addEventListener('beforeunload', onBeforeUnload)
  return () => window.removeEventListener('beforeunload', onBeforeUnload)
}
