import { useEffect } from 'react'
import { lazyPart } from '@/frontend/common/lazyPart'
import { useWorkbenchStore } from '@/frontend/state/workbench/workbenchStore'
import { createBlankDraft } from './drafts/createBlankDraft'
import { useInsightsStore } from './insightsStore'
import { Studio } from './studio/Studio'

const DashboardView = lazyPart(() => import('./dashboards/DashboardView'), 'DashboardView')

// Most rows begin as a chart: it is on its way while they are read. A failure shows when it is drawn.
import('./visuals/chart/ChartVisual').catch(() => {})

export const InsightsView = () => {
  const connectionId = useWorkbenchStore((state) => state.activeConnectionId)
  const draft = useInsightsStore((state) => state.draft)
  const homeId = useInsightsStore((state) => state.homeId)
  const isEmpty = draft === null

  useEffect(() => {
    // An insight may have been opened since this was drawn.
    const insights = useInsightsStore.getState()
    if (isEmpty && insights.draft === null && connectionId) insights.createNewBlankInsight(connectionId)
  }, [isEmpty, connectionId])

  // With a connection, one is on its way.
  if (!draft) return connectionId ? null : <Studio draft={createBlankDraft('', 'bar')} />
  if (draft.visualType === 'dashboard') return <DashboardView key={draft.id} dashboard={draft} />
  return <Studio key={homeId} draft={draft} />
}
