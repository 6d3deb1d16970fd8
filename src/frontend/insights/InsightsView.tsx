import { LayoutDashboard } from 'lucide-react'
import { useEffect } from 'react'
import { ComingView } from '@/frontend/common/ComingView'
import { useWorkbenchStore } from '@/frontend/state/workbench/workbenchStore'
import { useInsightsStore } from './insightsStore'
import { Studio } from './studio/Studio'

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

  if (!draft) return null
  if (draft.visualType === 'dashboard') return <ComingView icon={LayoutDashboard} title={draft.name} />
  return <Studio key={homeId} draft={draft} />
}
