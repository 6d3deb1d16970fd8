import { isLostOnceLeft, useFederationStore } from '@/frontend/federation/federationStore'
import { collectWorkLostWithConnection } from '@/frontend/state/workbench/connections/workLostWithConnection'
import { holdsUnsavedText } from '@/frontend/state/workbench/sql/sqlTab'
import { useWorkbenchStore } from '@/frontend/state/workbench/workbenchStore'

const onBeforeUnload = (event: BeforeUnloadEvent) => {
  const state = useWorkbenchStore.getState()
  const holdsWork =
    state.sessions.some(({ isInTransaction }) => isInTransaction) ||
    state.sqlTabs.some(({ running }) => running) ||
    state.sqlTabs.some(holdsUnsavedText) ||
    collectWorkLostWithConnection(state).length > 0 ||
    isLostOnceLeft(useFederationStore.getState())
  if (holdsWork) event.preventDefault()
}

/** Without the page, a statement would run on out of reach. */
const onPageHide = () => {
  const { sqlTabs, cancelSqlInTab } = useWorkbenchStore.getState()
  for (const { id, running } of sqlTabs) if (running) void cancelSqlInTab(id)
}

/** The browser asks the user before the window closes with unsaved work, an open transaction or a running statement. */
export const askBeforeLeaving = () => {
  window.addEventListener('beforeunload', onBeforeUnload)
  window.addEventListener('pagehide', onPageHide)
  return () => {
    window.removeEventListener('beforeunload', onBeforeUnload)
    window.removeEventListener('pagehide', onPageHide)
  }
}
