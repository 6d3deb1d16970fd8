import { useState } from 'react'
import { useInsightsStore } from '@/frontend/insights/insightsStore'
import { transitionDashboardPresentMode } from '@/frontend/state/workbench/panes/presentMode'
import { useWorkbenchStore } from '@/frontend/state/workbench/workbenchStore'

export type DashboardMode = 'view' | 'edit'

const findDefaultMode = (): DashboardMode => {
  const { draft, dirty } = useInsightsStore.getState()
  return draft?.tiles?.length && !dirty ? 'view' : 'edit'
}

/**
 * A finished dashboard opens for viewing, and so does every one while the window presents. The first save finishes a
 * new one and gives it its id.
 */
export const useDashboardMode = (dashboardId: string): [DashboardMode, (mode: DashboardMode) => void] => {
  const presentMode = useWorkbenchStore((state) => state.presentMode)
  const begin = () => ({
    ...transitionDashboardPresentMode({ viewMode: findDefaultMode(), snapshot: null }, presentMode),
    presentMode,
    dashboardId,
  })
  const [state, setState] = useState(begin)
  if (state.dashboardId !== dashboardId) setState(begin())
  else if (state.presentMode !== presentMode) {
    setState({ ...state, ...transitionDashboardPresentMode(state, presentMode), presentMode })
  }
  return [state.viewMode, (viewMode) => setState({ ...state, viewMode })]
}
