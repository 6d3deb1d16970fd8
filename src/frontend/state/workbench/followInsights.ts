import type { StoreApi } from 'zustand'
import { type InsightsState, useInsightsStore } from '@/frontend/insights/insightsStore'
import type { WorkbenchStore } from './actionGroup'
import type { InsightTab } from './workspaceTab'

const findInsightTab = ({ workspaceTabs }: WorkbenchStore, sessionKey: string | null) =>
  workspaceTabs.find((tab): tab is InsightTab => tab.kind === 'insight' && tab.insightTabId === sessionKey)

/**
 * The first save gives a draft its lasting key, and its tab goes with it. Opening another insight looks the same,
 * but leaves the earlier one parked under its key, and in its tab.
 */
const isSameInsightUnderNewKey = (insights: InsightsState, previous: InsightsState) => {
  const { activeSessionKey, activeInsightId, sessions } = insights
  const earlierKey = previous.activeSessionKey
  if (earlierKey === null || earlierKey === activeSessionKey) return false
  return activeInsightId === activeSessionKey && !sessions[earlierKey]
}

/** Insight tabs are named, marked and keyed like the insights they show. */
export const followInsights = (store: Pick<StoreApi<WorkbenchStore>, 'getState' | 'setState'>) =>
  useInsightsStore.subscribe((insights, previous) => {
    const state = store.getState()
    const { activeSessionKey: sessionKey, draft, dirty } = insights
    if (!sessionKey || !draft || (!state.catalog && !state.activeConnectionId)) return
    const { visualType } = draft
    const untitled = visualType === 'dashboard' ? 'Untitled Dashboard' : 'Untitled Insight'
    const content = { title: draft.name.trim() || untitled, visualHint: visualType, dirty }
    const open = () => state.openInsightWorkspaceTab({ sessionKey, ...content })

    const isInView = state.activeView === 'insights'
    const isOtherSession = sessionKey !== previous.activeSessionKey
    const tab = findInsightTab(state, sessionKey)
    if (tab) {
      state.syncInsightWorkspaceTab(sessionKey, content)
      if (isInView && isOtherSession && tab.id !== state.activeTabId) open()
      return
    }
    const earlierTab = findInsightTab(state, previous.activeSessionKey)
    if (earlierTab && isSameInsightUnderNewKey(insights, previous)) {
      const renamed = { ...earlierTab, ...content, insightTabId: sessionKey }
      store.setState({
        workspaceTabs: state.workspaceTabs.map((other) => (other === earlierTab ? renamed : other)),
      })
    } else if (isInView && (isOtherSession || draft.id !== previous.draft?.id)) open()
  })
