/*
 * Puts simple in-memory actions into the insights store, so that a test can open and switch
 * insights and then read what was opened. Opening parks the current draft under its session key
 * before the new one takes its place, and activating a session parks in the same way before it
 * brings the stored one back. The returned list gets one entry for each opening, in call order.
 */
import { type InsightsState, useInsightsStore } from '@/frontend/insights/insightsStore'
import { createEmptyInsight } from '@/frontend/insights/store/emptyInsight'
import type { InsightRecord } from '@/shared/insights/insightRecord'

const insightOf = (id: string, name: string): InsightRecord => ({
  id,
  schemaVersion: 1,
  connectionId: 'a',
  name,
  visualType: 'bar',
  source: { kind: 'sql', sql: '' },
  encoding: { y: [] },
  filters: [],
  createdAt: '',
  updatedAt: '',
})

/** Insights that only come and go, and the list of what was opened. */
export const standInForInsights = () => {
  const opened: string[] = []

  // Without an active key or a draft there is nothing to keep, so the sessions come back as they
  // are.
  const parked = ({ activeSessionKey, draft, dirty, activeInsightId, sessions }: InsightsState) =>
    activeSessionKey && draft
      ? { ...sessions, [activeSessionKey]: { ...createEmptyInsight(), draft, dirty, activeInsightId } }
      : sessions

  const open = (key: string, draft: InsightRecord, activeInsightId: string | null) => {
    opened.push(`${key}: ${draft.name}`)
    useInsightsStore.setState((state) => ({
      sessions: parked(state),
      activeSessionKey: key,
      draft,
      dirty: activeInsightId === null,
      activeInsightId,
    }))
  }

  useInsightsStore.setState({
    ...useInsightsStore.getInitialState(),
    openSavedInsight: async (insight) => open(insight.id, insight, insight.id),
    openFromTable: async (_, { name }, __, key = '') => open(key, insightOf(`draft-${name}`, name), null),
    openFromSavedQuery: async (_, { name }, __, key = '') =>
      open(key, insightOf(`draft-${name}`, name), null),
    // The id uses the length before the push, so a first opening of 3 rows is recorded as
    // "draft-0: 3 rows".
    openFromResultSet: (_, __, { rowCount }, ___, name = `${rowCount} rows`) =>
      open(`draft-${opened.length}`, insightOf(`draft-${opened.length}`, name), null),
    createNewBlankInsight: () => open('blank', insightOf('blank', 'Untitled Insight'), null),
    activateSession: (key) =>
      useInsightsStore.setState((state) => ({
        sessions: parked(state),
        activeSessionKey: key,
        ...(state.sessions[key] ?? createEmptyInsight()),
      })),
    removeSession: () => {},
  })
  return { opened, insightOf }
}
