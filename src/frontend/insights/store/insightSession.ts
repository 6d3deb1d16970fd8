import type { LegendChoice } from '@/frontend/insights/charts/legendChoice'
import type { TriedVisual } from '@/frontend/insights/drafts/tryVisualType'
import type { CrossFilter } from '@/shared/insights/crossFilter'
import type { DashboardTile } from '@/shared/insights/dashboardTile'
import type { ScorecardSources } from '@/shared/insights/engine/scorecard/sourcePlan'
import type { InsightRecord } from '@/shared/insights/insightRecord'
import type { ClassifiedField } from '@/shared/insights/recognition/classifiedField'
import type { InsightDataset } from '@/shared/insights/source/insightDataset'

/** The insight in front, with all that belongs to it. */
export interface WorkingInsight {
  /** Survives saves and changes of the key, so that late results find the insight they belong to. */
  homeId: string
  /** The saved insight that the draft belongs to. */
  activeInsightId: string | null
  draft: InsightRecord | null
  /** The draft has unsaved changes. */
  dirty: boolean
  /** The draft before the user's edits. Null without edits: then another source may replace the draft. */
  untouched: UntouchedDraft | null
  /** The draft as the save under way has sent it. What is no edit of the user's changes it, too. */
  sent: InsightRecord | null
  /** Set while the user tries another visual than their own. */
  tried: TriedVisual | null
  /** The draft as it was opened, while it waits for its first rows: they choose its visual. */
  openedDraft: InsightRecord | null
  /** Kept while the rows are loaded again, and when that fails. */
  dataset: InsightDataset | null
  datasetLoading: boolean
  datasetError: string | null
  /** The latest run: rows from earlier ones are out of date. */
  datasetRun: number
  /** One for each column of the dataset. */
  classifiedFields: ClassifiedField[]
  /** The metrics' other sources, for the scorecard in the studio or for all tiles of a dashboard. */
  scorecardSources: ScorecardSources
  scorecardSourcesLoading: boolean
  /** The rows of a dashboard's tiles, by tile id. */
  tileDatasets: Record<string, TileDatasetEntry>
  /** They may return. Each has its place among all tiles, as if none was removed. */
  removedTiles: DashboardTile[]
  /** At most one for each tile, in the order in which they were made. Never saved. */
  crossFilters: CrossFilter[]
  /** What is switched off in the legends, by tile id; an insight's own under its `homeId`. Never saved. */
  legends: Record<string, LegendChoice>
  /** The tiles include all changes of their insights up to this time. */
  tilesSyncedAt: string
}

interface UntouchedDraft {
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
  /** Describes what was loaded. A tile that now needs something else is loaded again. */
  demand: string
  /** The latest load: rows from earlier ones are out of date. */
  run: number
}

/** An insight whose tab is in the background. */
export interface InsightSession extends WorkingInsight {
  draft: InsightRecord
}
