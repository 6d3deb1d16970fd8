/*
 * Moves insights between the front of the store and the background tabs. The insight in front lies
 * directly in the state, while the others wait in sessions under their keys. A switch files the
 * front one first and then takes the target's entry out.
 */
import type { InsightActionGroup } from './actionGroup'
import { createEmptyInsight, createEmptyInsights } from './emptyInsight'
import type { SessionActions } from './insightsActions'
import { snapshotActiveSession, withoutSession } from './sessions'
import { syncTiles } from './syncTiles'

export const createSessionActions: InsightActionGroup<SessionActions> = (set) => ({
  activateSession: (sessionKey) =>
    set((state) => {
      if (sessionKey === state.activeSessionKey) return state
      const sessions = snapshotActiveSession(state)
      const session = sessions[sessionKey]
      return {
        // A new tab starts empty instead of showing the insight of another tab.
        ...(session ? { ...session, ...syncTiles(session, state.savedInsights) } : createEmptyInsight()),
        sessions: withoutSession(sessions, sessionKey),
        activeSessionKey: sessionKey,
      }
    }),

  bindCurrentToSession: (sessionKey) =>
    set((state) => {
      // The working insight stays in front under the new key. Going from a to b files it under a
      // and drops what was stored under b.
      if (sessionKey === state.activeSessionKey) return state
      return {
        sessions: withoutSession(snapshotActiveSession(state), sessionKey),
        activeSessionKey: sessionKey,
      }
    }),

  removeSession: (sessionKey) =>
    set(({ activeSessionKey, sessions }) => ({
      sessions: withoutSession(sessions, sessionKey),
      activeSessionKey: sessionKey === activeSessionKey ? null : activeSessionKey,
    })),

  resetForDisconnect: () => set(createEmptyInsights()),
})
