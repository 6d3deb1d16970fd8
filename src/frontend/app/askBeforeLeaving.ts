import { collectWorkLostWithConnection } from '@/frontend/state/workbench/connections/workLostWithConnection'
import { holdsUnsavedText } from '@/frontend/state/workbench/sql/sqlTabList'
import { useWorkbenchStore } from '@/frontend/state/workbench/workbenchStore'

const onBeforeUnload = (event: BeforeUnloadEvent) => {
  const state = useWorkbenchStore.getState()
  const holdsWork =
    state.openTransactions.length > 0 ||
    state.sqlTabs.some(holdsUnsavedText) ||
    collectWorkLostWithConnection(state).length > 0
  if (holdsWork) event.preventDefault()
}

/** The window closes over unsaved work, or an open transaction, only when the user says so, in the browser's own words. */
export const askBeforeLeaving = () => {
  window.addEventListener('beforeunload', onBeforeUnload)
  return () => window.removeEventListener('beforeunload', onBeforeUnload)
}
