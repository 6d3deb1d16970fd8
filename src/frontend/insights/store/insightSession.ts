import type { ScorecardSources } from '@/shared/insights/engine/scorecard/sourcePlan'
import type { InsightRecord } from '@/shared/insights/insightRecord'
import type { ClassifiedField } from '@/shared/insights/recognition/classifiedField'
import type { InsightDataset } from '@/shared/insights/source/insightDataset'

/** The insight in front, with all that belongs to it. */
export interface WorkingInsight {
  /** Stays through saves and changes of key, so that whatever was started for this insight finds its way home. */
  homeId: string
  /** The saved insight that the draft belongs to. */
  activeInsightId: string | null
  draft: InsightRecord | null
  /** The draft isn't saved as it is. */
  dirty: boolean
  /** The user has worked on it. A draft that is only as it was opened gives way to another source. */
  hasEdits: boolean
  /** The draft as it was opened, while it waits for its first rows: they choose its visual. */
  openedDraft: InsightRecord | null
  /** Stays while it is loaded again, and when that fails. */
  dataset: InsightDataset | null
  datasetLoading: boolean
  datasetError: string | null
  /** The run whose rows are awaited; what an earlier one brings is out of date. */
  datasetRun: number
  /** One for each column of the dataset. */
  classifiedFields: ClassifiedField[]
  /** What metrics read beside the dataset, for the scorecard in the studio or for all tiles of a dashboard. */
  scorecardSources: ScorecardSources
  scorecardSourcesLoading: boolean
}

/** An insight whose tab is in the background. */
export interface InsightSession extends WorkingInsight {
  draft: InsightRecord
}
