import type { WorkingInsight } from './insightSession'
import type { InsightsState } from './insightsState'

/** What is in front before anything is opened. It has to name every field, and a session takes those it names. */
export const createEmptyInsight = (): Required<WorkingInsight> => ({
  homeId: crypto.randomUUID(),
  activeInsightId: null,
  draft: null,
  dirty: false,
  untouched: null,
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
  crossFilters: [],
  tilesSyncedAt: '',
})

const pickLike = <Model extends object>(model: Model, source: NoInfer<Model>): Model => {
  for (const field in model) model[field] = source[field]
  return model
}

/** What of the state belongs to the insight in front, and goes with it to the background. */
export const pickWorkingInsight = (state: InsightsState): WorkingInsight =>
  pickLike<WorkingInsight>(createEmptyInsight(), state)

/** Without a connection. */
export const createEmptyInsights = (): Omit<InsightsState, 'streetBasemapEnabled'> => ({
  ...createEmptyInsight(),
  activeSessionKey: null,
  sessions: {},
  lastMove: null,
  savedInsights: [],
  savedInsightsConnectionId: null,
})
