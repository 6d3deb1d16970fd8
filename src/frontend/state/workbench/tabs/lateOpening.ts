import type { StoreApi } from 'zustand'
import { useInsightsStore } from '@/frontend/insights/insightsStore'
import type { SetWorkbench, WorkbenchStore } from '@/frontend/state/workbench/actionGroup'

let moves = 0

/** Typing into the view in front counts as a move of the user's, who stays there. */
export const countTyping = () => {
  moves++
}

/** Every change of tab or view counts as well. */
export const countMoves = (store: Pick<StoreApi<WorkbenchStore>, 'subscribe'>) =>
  store.subscribe(({ activeTabId, activeView }, before) => {
    if (activeTabId !== before.activeTabId || activeView !== before.activeView) moves++
  })

const NO_SESSION = ''

/** True only during the call that opens a tab in the background. */
let opensBehind = false

const keepFront = (change: Partial<WorkbenchStore>, state: WorkbenchStore): Partial<WorkbenchStore> => {
  const { activeTabId, activeView, activeSqlTabId, activeWorksheetId, tabMru } = state
  const tabs = change.workspaceTabs ?? state.workspaceTabs
  const place = state.workspaceTabs.findIndex(({ id }) => id === activeTabId)
  const front = state.workspaceTabs[place]
  // The tab in front may be the one whose place is taken.
  const workspaceTabs =
    front && !tabs.some(({ id }) => id === activeTabId) ? tabs.toSpliced(place, 0, front) : tabs
  return { ...change, workspaceTabs, activeTabId, activeView, activeSqlTabId, activeWorksheetId, tabMru }
}

/** The `set` of all actions: whatever tab they open, it stays in the background if it has to. */
export const setBehindFront =
  (set: SetWorkbench): SetWorkbench =>
  (update) =>
    set((state) => {
      const change = typeof update === 'function' ? update(state) : update
      return opensBehind ? keepFront(change, state) : change
    })

/**
 * Call this when the user asks for something that takes a while to open. Use the returned function to open
 * the tab: in front, or in the background if the user has gone elsewhere or asked for another one by then.
 */
export const expectOpening = () => {
  const before = ++moves
  return <Opened>(open: () => Opened): Opened => {
    if (moves === before) return open()
    const { activeSessionKey, activateSession } = useInsightsStore.getState()
    opensBehind = true
    try {
      // An insight that opens takes the place of one without work, which must not be the one in front.
      if (activeSessionKey !== null) activateSession(NO_SESSION)
      const opened = open()
      // A change of connection has closed them all.
      const isOpen = useInsightsStore.getState().activeSessionKey !== null
      if (activeSessionKey !== null && isOpen) activateSession(activeSessionKey)
      return opened
    } finally {
      opensBehind = false
    }
  }
}
