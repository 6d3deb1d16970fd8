/*
 * Finds what the picker is to edit: for a scope it gives the current background, the setter that
 * writes it and a note for the user. The home background lives in the background store, that of a
 * dashboard or insight in the current draft of the insights store.
 */
import { useBackgroundStore } from '@/frontend/appearance/backgroundStore'
import type { BackgroundScope } from '@/frontend/appearance/resolveBackground'
import { useInsightsStore } from '@/frontend/insights/insightsStore'
import { useWorkbenchStore } from '@/frontend/state/workbench/workbenchStore'
import { type BackgroundConfig, DEFAULT_BACKGROUND_CONFIG } from '@/shared/appearance/background'

export type CanvasScope = Exclude<BackgroundScope, 'home'>

/** The background that the picker edits. */
export interface BackgroundTarget {
  scope: BackgroundScope
  value: BackgroundConfig
  onChange: (config: BackgroundConfig) => void
  helperNote: string | null
}

/** The kind of canvas that is in view, if any is. */
export const useCanvasScope = (): CanvasScope | null => {
  const showsInsights = useWorkbenchStore((state) => state.activeView === 'insights')
  // Without a draft there is no visual type, so an insights view with nothing open counts as no
  // canvas.
  const visualType = useInsightsStore((state) => state.draft?.visualType)
  if (!showsInsights || !visualType) return null
  return visualType === 'dashboard' ? 'dashboard' : 'insight'
}

export const useBackgroundTarget = (scope: BackgroundScope): BackgroundTarget => {
  // The four store hooks run before the branch on `scope`, since React needs the same hooks in the
  // same order on each render.
  const showsHome = useWorkbenchStore((state) => state.activeView === 'home')
  const home = useBackgroundStore((state) => state.homePrefs.background)
  // The id as of this render; `onChange` compares it with the id at the time of the call.
  const homeId = useInsightsStore((state) => state.homeId)
  const canvas = useInsightsStore(({ draft }) =>
    scope === 'dashboard' ? draft?.dashboardConfig?.background : draft?.background,
  )
  if (scope === 'home') {
    return {
      scope,
      value: home,
      onChange: useBackgroundStore.getState().setHomeBackground,
      helperNote: showsHome
        ? null
        : 'Applies to the Connection screen. Open a Dashboard or Insight to customize its canvas.',
    }
  }
  return {
    scope,
    value: canvas ?? DEFAULT_BACKGROUND_CONFIG,
    onChange: (config) => {
      const insights = useInsightsStore.getState()
      // An upload may end when another insight is in front. Then it only joins the saved uploads.
      if (insights.homeId !== homeId) return
      if (scope === 'dashboard') insights.setDashboardBackground(config)
      else insights.setDraftBackground(config)
    },
    helperNote:
      scope === 'insight'
        ? 'Shown in standalone view & exports; Dashboard background overrides when tiled.'
        : null,
  }
}
