import { useEffect } from 'react'
import { lazyPart } from '@/frontend/common/lazyPart'
import { useWorkbenchStore } from '@/frontend/state/workbench/workbenchStore'
import { createBlankDraft } from './drafts/createBlankDraft'
import { useInsightsStore } from './insightsStore'
import { Studio } from './studio/Studio'

const DashboardView = lazyPart(() => import('./dashboards/DashboardView'), 'DashboardView')

// Most insights start as a chart, so its code loads while the rows are read. Drawing it reports a failure.
import('./visuals/chart/ChartVisual').catch(() => {})

export const InsightsView = () => {
  const connectionId = useWorkbenchStore((state) => state.activeConnectionId)
  const draft = useInsightsStore((state) => state.draft)
  const homeId = useInsightsStore((state) => state.homeId)
  const isEmpty = draft === null

  useEffect(() => {
    // Another insight may have been opened since this render.
    const insights = useInsightsStore.getState()
    if (isEmpty && insights.draft === null && connectionId) insights.createNewBlankInsight(connectionId)
  }, [isEmpty, connectionId])

  // With a connection, the effect above is about to create a draft.
  if (!draft) return connectionId ? null : <Studio draft={createBlankDraft('', 'bar')} />
  if (draft.visualType === 'dashboard') return <DashboardView key={homeId} dashboard={draft} />
  return <Studio key={homeId} draft={draft} />
}
