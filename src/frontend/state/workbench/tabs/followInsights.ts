/*
 * Carries changes of the insights store over to the workbench's insight tabs. On each change a
 * move of a session to another key comes first, then the labels, and last a tab is opened if the
 * insights view shows an insight that the tab in front doesn't. The order matters because labels
 * are looked up by key, and a tab still under its old key would miss its label.
 */
import type { StoreApi } from 'zustand'
import { type InsightsState, type SessionMove, useInsightsStore } from '@/frontend/insights/insightsStore'
import type { WorkbenchStore } from '@/frontend/state/workbench/actionGroup'
import { closeTabs } from './closeTabs'
import type { WorkspaceTab } from './workspaceTab'

type Workbench = Pick<StoreApi<WorkbenchStore>, 'getState' | 'setState'>

const showsInsight = (tab: WorkspaceTab, sessionKey: string) =>
  tab.kind === 'insight' && tab.insightTabId === sessionKey

const describeTab = ({ draft, dirty }: Pick<InsightsState, 'draft' | 'dirty'>) => {
  if (!draft) return null
  const { name, visualType } = draft
  // A name of blanks counts as none: '  ' becomes 'Untitled Insight', or 'Untitled Dashboard' for
  // a dashboard.
  const untitled = visualType === 'dashboard' ? 'Untitled Dashboard' : 'Untitled Insight'
  return { title: name.trim() || untitled, visualHint: visualType, dirty }
}

const followMove = ({ from, to }: SessionMove, { getState, setState }: Workbench) => {
  const { workspaceTabs } = getState()
  const tab = workspaceTabs.find((tab) => showsInsight(tab, from))
  if (!tab) return
  // Without a new key the insight is gone, and its tab closes with no question asked and
  // regardless of a pin.
  if (to === null) return closeTabs([tab], setState, getState)
  setState({
    workspaceTabs: workspaceTabs.map((other) => (other === tab ? { ...tab, insightTabId: to } : other)),
  })
}

const relabelTabs = (insights: InsightsState, { getState }: Workbench) => {
  const { workspaceTabs, syncInsightWorkspaceTab } = getState()
  for (const tab of workspaceTabs) {
    if (tab.kind !== 'insight') continue
    const { insightTabId: key } = tab
    const session = key === insights.activeSessionKey ? insights : insights.sessions[key]
    const label = session && describeTab(session)
    // A tab whose session is missing or has no draft keeps the label it had.
    if (label) syncInsightWorkspaceTab(key, label)
  }
}

/** Insight tabs are keyed, named and marked like the insights they show, in front or in the background. */
export const followInsights = (workbench: Workbench) =>
  useInsightsStore.subscribe((insights, previous) => {
    const { activeSessionKey: sessionKey, draft, lastMove } = insights
    if (lastMove && lastMove !== previous.lastMove) followMove(lastMove, workbench)
    relabelTabs(insights, workbench)

    // The key can stay while the draft under it changes, so both are compared.
    const isOther = sessionKey !== previous.activeSessionKey || draft?.id !== previous.draft?.id
    // Read afresh, since the move and the labels above may have changed the tabs.
    const { activeView, activeTabId, workspaceTabs, openInsightWorkspaceTab } = workbench.getState()
    const label = describeTab(insights)
    if (!sessionKey || !label || !isOther || activeView !== 'insights') return
    const shown = workspaceTabs.find(({ id }) => id === activeTabId)
    if (!shown || !showsInsight(shown, sessionKey)) openInsightWorkspaceTab({ sessionKey, ...label })
  })
