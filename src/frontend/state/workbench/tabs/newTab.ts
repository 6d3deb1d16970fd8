/*
 * Holds what the controls for a new tab can do: a table of actions with their labels, and the
 * choice of one of them by role. The actions fetch the stores when they run, not when this module
 * loads, so they work on the connection of that moment. New insights and dashboards are created in
 * the insights store first and then brought into view.
 */
import { useInsightsStore } from '@/frontend/insights/insightsStore'
import { useRoleStore } from '@/frontend/roles/roleStore'
import { reportFailure } from '@/frontend/shell/toasts'
import { showInsightDraft } from '@/frontend/state/workbench/showView'
import { useWorkbenchStore } from '@/frontend/state/workbench/workbenchStore'
import type { InsightRecord } from '@/shared/insights/insightRecord'
import type { InsightVisualType } from '@/shared/insights/visualType'
import type { RoleCapabilities } from '@/shared/roles/roleCapabilities'
import { getDefaultNewTabAction, type NewTabAction } from '@/shared/roles/roleFallbacks'

export const hasAnyNewTabAction = ({
  showSqlEditor,
  showBrackwell,
  showInsights,
  showWorksheets,
}: RoleCapabilities) => showSqlEditor || showBrackwell || showInsights || showWorksheets

/** In a tab of its own, whatever insights are open. */
export const openNewInsight = (visualType: InsightVisualType) => {
  const { activeConnectionId, setActiveView } = useWorkbenchStore.getState()
  // An insight needs a connection. Without one just the view opens, and no draft is created.
  if (!activeConnectionId) return setActiveView('insights')
  useInsightsStore.getState().createNewBlankInsight(activeConnectionId, visualType)
  showInsightDraft(useWorkbenchStore.getState)
}

/** In a tab of its own, with these as its first tiles. */
export const startDashboard = async (
  insights: InsightRecord[] = [],
  ownConnectionId?: string | null,
): Promise<void> => {
  const { activeConnectionId, catalog } = useWorkbenchStore.getState()
  // A connection passed in wins; null and undefined both fall back to the active one.
  const connectionId = ownConnectionId ?? activeConnectionId
  if (!connectionId) return
  // Not awaited here, so that the dashboard shows while its tiles still load.
  const loaded = useInsightsStore.getState().createNewDashboard(connectionId, insights, catalog?.dialect)
  showInsightDraft(useWorkbenchStore.getState)
  // A failure ends in a message to the user, and callers don't get a rejection.
  await loaded.catch((error: unknown) => reportFailure(error, 'Failed to start a dashboard'))
}

/**
 * The `Record` type demands an entry for each action, so a new kind of action doesn't compile
 * until it has one here.
 */
export const newTabActions: Record<NewTabAction, { label: string; run: () => void }> = {
  sql: { label: 'New SQL Query tab', run: () => useWorkbenchStore.getState().createSqlTab() },
  insight: { label: 'New Insight tab', run: () => openNewInsight('bar') },
  wizard: {
    label: 'Open Visual Brackwell',
    run: () => useWorkbenchStore.getState().setActiveView('wizard'),
  },
  worksheet: {
    label: 'New Blank Worksheet',
    run: () => useWorkbenchStore.getState().openBlankWorksheet(),
  },
}

/** What the plus and its key open, by the role. */
export const runDefaultNewTabAction = () => {
  const { role, capabilities } = useRoleStore.getState()
  // For a role that may open none of the four, nothing happens.
  if (hasAnyNewTabAction(capabilities)) newTabActions[getDefaultNewTabAction(role, capabilities)].run()
}
