import { create } from 'zustand'
import { loadStreetBasemapPreference } from './source/streetBasemapPreference'
import type { InsightsStore } from './store/actionGroup'
import { createDashboardActions } from './store/dashboardActions'
import { createEditActions } from './store/editActions'
import { createEmptyInsights } from './store/emptyInsight'
import { createOpenActions } from './store/openActions'
import { createSavedInsightActions } from './store/savedInsightActions'
import { createScorecardSourceActions } from './store/scorecardSourceActions'
import { createSessionActions } from './store/sessionActions'

export type { InsightsState, SessionMove } from './store/insightsState'

/** The insights of the active connection: the one being worked on, those in other tabs, and the saved ones. */
export const useInsightsStore = create<InsightsStore>((set, get) => ({
  ...createEmptyInsights(),
  streetBasemapEnabled: loadStreetBasemapPreference(),
  ...createSessionActions(set, get),
  ...createOpenActions(set, get),
  ...createEditActions(set, get),
  ...createDashboardActions(set, get),
  ...createSavedInsightActions(set, get),
  ...createScorecardSourceActions(set, get),
}))
