import { pickWorkingInsight } from './emptyInsight'
import type { InsightSession, WorkingInsight } from './insightSession'
import type { InsightsState } from './insightsState'

type Sessions = InsightsState['sessions']

/** All sessions, including the working insight under its key. */
export const snapshotActiveSession = (state: InsightsState): Sessions => {
  const { activeSessionKey, sessions } = state
  const session = toSession(state)
  return activeSessionKey !== null && session ? { ...sessions, [activeSessionKey]: session } : sessions
}

export const withoutSession = (sessions: Sessions, sessionKey: string): Sessions => {
  const { [sessionKey]: _, ...others } = sessions
  return others
}

/** Null while nothing is open. */
const toSession = (state: InsightsState): InsightSession | null =>
  state.draft && { ...pickWorkingInsight(state), draft: state.draft }

/** Every open insight, in front or in the background. */
export const listHomes = (state: InsightsState): InsightSession[] =>
  [toSession(state) ?? [], Object.values(state.sessions)].flat()

export const findHome = (state: InsightsState, homeId: string): InsightSession | undefined =>
  listHomes(state).find((session) => session.homeId === homeId)

type IsMeant = (session: InsightSession) => boolean
type Change = (session: InsightSession) => Partial<InsightSession>

/** Changes insights where they are: in front or in the background. */
export const changeSessions = (
  state: InsightsState,
  isMeant: IsMeant,
  change: Change,
): Partial<InsightsState> => {
  const inFront = toSession(state)
  const sessions = Object.entries(state.sessions)
  return {
    ...(inFront && isMeant(inFront) && change(inFront)),
    ...(sessions.some(([, session]) => isMeant(session)) && {
      sessions: Object.fromEntries(
        sessions.map(([key, session]) => [
          key,
          isMeant(session) ? { ...session, ...change(session) } : session,
        ]),
      ),
    }),
  }
}

/**
 * Delivers a late result to the insight that it was started for, in front or in the background. Changes
 * nothing if that insight has been closed.
 */
export const changeHome = (state: InsightsState, homeId: string, change: Change): Partial<InsightsState> =>
  changeSessions(state, (session) => session.homeId === homeId, change)

/**
 * Brings an insight to the front in a tab of its own. If the working insight gives way, the new one takes its
 * place and tab.
 */
export const showInsight = (
  state: InsightsState,
  sessionKey: string,
  opened: WorkingInsight,
  givesWay = state.draft === null,
): Partial<InsightsState> => {
  const { activeSessionKey: earlierKey, sessions } = state
  const takesTab = givesWay && earlierKey !== null && earlierKey !== sessionKey
  return {
    ...opened,
    sessions: withoutSession(givesWay ? sessions : snapshotActiveSession(state), sessionKey),
    activeSessionKey: sessionKey,
    ...(takesTab && { lastMove: { from: earlierKey, to: sessionKey } }),
  }
}
