import type { WorkingInsight } from './insightSession'
import type { InsightsState } from './insightsState'

/** The state before anything is opened. Has to name every field: a session keeps only those named here. */
export const createEmptyInsight = (): Required<WorkingInsight> => ({
  homeId: crypto.randomUUID(),
  activeInsightId: null,
  draft: null,
  dirty: false,
  untouched: null,
  sent: null,
  tried: null,
  openedDraft: null,
  dataset: null,
  datasetLoading: false,
  datasetError: null,
  datasetRun: 0,
  classifiedFields: [],
  scorecardSources: {},
  scorecardSourcesLoading: false,
  tileDatasets: {},
  removedTiles: [],
  crossFilters: [],
  legends: {},
  tilesSyncedAt: '',
})

const pickLike = <Model extends object>(model: Model, source: NoInfer<Model>): Model => {
  for (const field in model) model[field] = source[field]
  return model
}

/** The part of the state that goes to the background with the insight in front. */
export const pickWorkingInsight = (state: InsightsState): WorkingInsight =>
  pickLike<WorkingInsight>(createEmptyInsight(), state)

/** The state without a connection. */
export const createEmptyInsights = (): Omit<InsightsState, 'streetBasemapEnabled'> => ({
  ...createEmptyInsight(),
  activeSessionKey: null,
  sessions: {},
  lastMove: null,
  savedInsights: [],
  savedInsightsConnectionId: null,
})
