import type { WorkingInsight } from './insightSession'
import type { InsightsState } from './insightsState'

/** What is in front before anything is opened. */
export const createEmptyInsight = (): WorkingInsight => ({
  homeId: crypto.randomUUID(),
  activeInsightId: null,
  draft: null,
  dirty: false,
  hasEdits: false,
  openedDraft: null,
  dataset: null,
  datasetLoading: false,
  datasetError: null,
  datasetRun: 0,
  classifiedFields: [],
})

/** Without a connection. */
export const createEmptyInsights = (): Omit<InsightsState, 'streetBasemapEnabled'> => ({
  ...createEmptyInsight(),
  activeSessionKey: null,
  sessions: {},
  lastMove: null,
  savedInsights: [],
  savedInsightsConnectionId: null,
})
