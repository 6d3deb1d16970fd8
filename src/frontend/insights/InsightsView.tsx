import { LayoutDashboard } from 'lucide-react'
import { useEffect } from 'react'
import { ComingView } from '@/frontend/app/ComingView'
import { useWorkbenchStore } from '@/frontend/state/workbench/workbenchStore'
import { useInsightsStore } from './insightsStore'
import { Studio } from './studio/Studio'

export const InsightsView = () => {
  const connectionId = useWorkbenchStore((state) => state.activeConnectionId)
  const draft = useInsightsStore((state) => state.draft)
  const homeId = useInsightsStore((state) => state.homeId)
  const isEmpty = draft === null

  useEffect(() => {
    const { draft, createNewBlankInsight } = useInsightsStore.getState()
    if (isEmpty && !draft && connectionId) createNewBlankInsight(connectionId)
  }, [isEmpty, connectionId])

  if (!draft) return null
  if (draft.visualType === 'dashboard') return <ComingView icon={LayoutDashboard} title={draft.name} />
  return <Studio key={homeId} draft={draft} />
}
