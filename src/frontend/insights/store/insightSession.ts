import type { TriedVisual } from '@/frontend/insights/drafts/tryVisualType'
import type { CrossFilter } from '@/shared/insights/crossFilter'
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
  /** The draft before the user's edits. Null: there are none, and it gives way to another source. */
  untouched: UntouchedDraft | null
  /** While the user looks at another visual than their own. */
  tried: TriedVisual | null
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
  /** Of a dashboard, by tile id. */
  tileDatasets: Record<string, TileDatasetEntry>
  /** At most one for each tile, in the order in which they were made. Never saved. */
  crossFilters: CrossFilter[]
  /** The tiles have taken over the insights that were saved until then. */
  tilesSyncedAt: string
}

export interface UntouchedDraft {
  draft: InsightRecord
  dirty: boolean
}

/** The rows of one tile. They stay while the same source is loaded again. */
export interface TileDatasetEntry {
  dataset: InsightDataset | null
  classifiedFields: ClassifiedField[]
  /** There is something to draw: rows, or a scorecard that needs none. */
  hasLoaded: boolean
  loading: boolean
  error: string | null
  /** What they were asked of. A tile that has come to need something else is loaded again. */
  demand: string
  /** The load that is awaited; what an earlier one brings is out of date. */
  run: number
}

/** An insight whose tab is in the background. */
export interface InsightSession extends WorkingInsight {
  draft: InsightRecord
}
