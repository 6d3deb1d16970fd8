import { create } from 'zustand'
import { loadStreetBasemapPreference } from './source/streetBasemapPreference'
import type { InsightsStore } from './store/actionGroup'
import { createEmptyInsight } from './store/emptyInsight'

export type { InsightSession } from './store/insightSession'
export type { InsightsState } from './store/insightsState'

const notBuilt = () => {
  throw new Error('Insights are not built yet.')
}

/** The insights of the active connection: the one being worked on, those in other tabs, and the saved ones. */
export const useInsightsStore = create<InsightsStore>((set) => ({
  ...createEmptyInsight(),
  activeSessionKey: null,
  sessions: {},
  lastMove: null,
  savedInsights: [],
  savedInsightsConnectionId: null,
  streetBasemapEnabled: loadStreetBasemapPreference(),
  activateSession: notBuilt,
  bindCurrentToSession: notBuilt,
  removeSession: notBuilt,
  resetForDisconnect: () =>
    set({ ...createEmptyInsight(), activeSessionKey: null, sessions: {}, savedInsights: [] }),
  createNewBlankInsight: notBuilt,
  createNewDashboard: async () => notBuilt(),
  openSavedInsight: notBuilt,
  openFromResultSet: notBuilt,
  openFromTable: notBuilt,
  openFromSavedQuery: notBuilt,
  setSourceMaxRows: notBuilt,
  refreshActiveDataset: async () => notBuilt(),
  updateDraft: notBuilt,
  updateEncoding: notBuilt,
  addFilter: notBuilt,
  updateFilter: notBuilt,
  removeFilter: notBuilt,
  setDraftBackground: notBuilt,
  setVisualType: notBuilt,
  updateMapConfig: notBuilt,
  updateDecompConfig: notBuilt,
  updateCalendarConfig: notBuilt,
  updateScorecardConfig: notBuilt,
  overrideFieldClassification: notBuilt,
  clearShelves: notBuilt,
  setStreetBasemapEnabled: notBuilt,
  loadSavedInsights: async () => set({ savedInsights: [] }),
  saveDraft: notBuilt,
  renameInsight: async () => notBuilt(),
  duplicateInsight: async () => notBuilt(),
  deleteInsight: async () => notBuilt(),
}))
