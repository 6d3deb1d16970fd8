import type { LegendChoice } from '@/frontend/insights/charts/legendChoice'
import type { SourceQueryOutcome } from '@/frontend/insights/source/runReadOnlySourceQuery'
import type { EditOptions, StudioPatch, VisualPatch } from '@/frontend/insights/visuals/visualPatch'
import type { BackgroundConfig } from '@/shared/appearance/background'
import type { ResultSet } from '@/shared/data/queryResult'
import type { CatalogTable } from '@/shared/data/schemaCatalog'
import type { SqlDialect } from '@/shared/data/sqlDialect'
import type { CalendarConfig } from '@/shared/insights/calendarConfig'
import type { CrossFilter } from '@/shared/insights/crossFilter'
import type { DashboardConfig } from '@/shared/insights/dashboardConfig'
import type { DashboardTile } from '@/shared/insights/dashboardTile'
import type { DecompConfig } from '@/shared/insights/decompConfig'
import type { FieldOverride } from '@/shared/insights/fieldOverride'
import type { InsightEncoding } from '@/shared/insights/insightEncoding'
import type { InsightFilter } from '@/shared/insights/insightFilter'
import type { InsightRecord } from '@/shared/insights/insightRecord'
import type { InsightSource } from '@/shared/insights/insightSource'
import type { MapConfig } from '@/shared/insights/mapConfig'
import type { ScorecardConfig } from '@/shared/insights/scorecard/scorecardConfig'
import type { InsightVisualType } from '@/shared/insights/visualType'
import type { SavedQuery } from '@/shared/queries/savedQuery'

export type InsightsActions = ScorecardSourceActions &
  SessionActions &
  OpenActions &
  EditActions &
  DashboardActions &
  SavedInsightActions

export interface SessionActions {
  activateSession: (sessionKey: string) => void
  /** Gives the working insight this key. */
  bindCurrentToSession: (sessionKey: string) => void
  /** Its draft stays in view until something else is opened. */
  removeSession: (sessionKey: string) => void
  resetForDisconnect: () => void
}

/**
 * Each sets its draft before it waits for anything, and reports a failed load in the state. The dialect is
 * the active catalog's; insights of a sandbox use the sandbox's.
 */
export interface OpenActions {
  createNewBlankInsight: (connectionId: string, visualType?: InsightVisualType) => void
  createNewDashboard: (
    connectionId: string,
    initialInsights?: InsightRecord[],
    dialect?: SqlDialect,
  ) => Promise<void>
  openSavedInsight: (insight: InsightRecord, dialect?: SqlDialect) => Promise<void>
  /** For rows that are there already. */
  openFromResultSet: (
    connectionId: string,
    source: InsightSource,
    resultSet: ResultSet,
    executionTimeMs?: number,
    name?: string,
  ) => Promise<void>
  /** For rows that are on their way. */
  openFromRun: (
    connectionId: string,
    source: InsightSource,
    rows: Promise<SourceQueryOutcome>,
    name?: string,
  ) => Promise<void>
  /** Without a key, as from the studio, replaces the working insight if nobody has worked on it. */
  openFromTable: (
    connectionId: string,
    table: Pick<CatalogTable, 'schema' | 'name' | 'fullName'>,
    dialect: SqlDialect,
    sessionKey?: string,
  ) => Promise<void>
  openFromSavedQuery: (
    connectionId: string,
    query: Pick<SavedQuery, 'id' | 'name' | 'sql'>,
    dialect: SqlDialect,
    sessionKey?: string,
  ) => Promise<void>
  /** 0 means all rows. */
  setSourceMaxRows: (maxRows: number, dialect?: SqlDialect) => Promise<void>
  /** Runs the source of the working insight again. */
  refreshActiveDataset: (dialect?: SqlDialect, options?: RefreshOptions) => Promise<void>
  /** Fetches what the open insights of a connection couldn't get so far, in front or in the background. */
  retryFailedLoads: (connectionId: string, dialect: SqlDialect) => Promise<void>
  /** The open insights of a connection as they are stored now, with new rows. Unsaved changes stay. */
  showStored: (connectionId: string, dialect: SqlDialect) => Promise<void>
}

/** Changes to the working insight; without one they do nothing. */
export interface EditActions {
  updateDraft: (patch: Partial<InsightRecord>) => void
  /** All that one gesture changes, in one step. */
  updateVisual: (patch: StudioPatch, options?: EditOptions) => void
  updateEncoding: (patch: Partial<InsightEncoding>) => void
  addFilter: (filter: InsightFilter) => void
  updateFilter: (filterId: string, patch: Partial<InsightFilter>) => void
  removeFilter: (filterId: string) => void
  setDraftBackground: (background: BackgroundConfig) => void
  /** Adds to the choice in the legend of a tile or, under its `homeId`, of the insight. */
  chooseInLegend: (visualId: string, choice: LegendChoice) => void
  /** Brings shelves and settings into the shape that the visual needs, and drops none of them. */
  setVisualType: (visualType: InsightVisualType) => void
  updateMapConfig: (patch: Partial<MapConfig>, options?: EditOptions) => void
  updateDecompConfig: (patch: Partial<DecompConfig>, options?: EditOptions) => void
  updateCalendarConfig: (patch: Partial<CalendarConfig>, options?: EditOptions) => void
  updateScorecardConfig: (patch: Partial<ScorecardConfig>, options?: EditOptions) => void
  overrideFieldClassification: (columnName: string, override: FieldOverride) => Promise<void>
  /** Both offer to undo the removal. */
  clearShelves: () => void
  clearMetrics: () => void
  /** Remembered for new maps, also without a working insight. */
  setStreetBasemapEnabled: (isEnabled: boolean) => void
}

/**
 * Fetch the tables, queries and worksheets of a scorecard's metrics: those that are missing or failed, or with `force`
 * all. They never reject: a failure is the result of its source.
 */
export interface ScorecardSourceActions {
  refreshScorecardSources: (dialect?: SqlDialect, options?: SourcesOptions) => Promise<void>
  refreshTileScorecardSources: (
    tileId: string,
    dialect?: SqlDialect,
    options?: SourcesOptions,
  ) => Promise<void>
}

export interface RefreshOptions {
  /** A tile or a metric whose load fails keeps the rows it had. */
  preserveOnError?: boolean
}

export interface SourcesOptions extends RefreshOptions {
  force?: boolean
}

/** For the dashboard in front. None rejects: a failed load is reported in its tile. */
export interface DashboardActions {
  /** Brings the tiles in step with their insights, and loads them all: one query for each source. */
  refreshDashboardTiles: (dialect?: SqlDialect, options?: RefreshOptions) => Promise<void>
  /** Loads the tiles whose insight has got another source since their last load. */
  loadOutdatedTiles: (dialect?: SqlDialect) => Promise<void>
  addTileFromSavedInsight: (insight: InsightRecord, dialect?: SqlDialect) => Promise<void>
  /** The tile gets the visual that fits its rows. */
  addTileFromSource: (source: InsightSource, title: string, dialect?: SqlDialect) => Promise<void>
  updateTile: (tileId: string, patch: Partial<Omit<DashboardTile, 'id' | 'layout'>>) => void
  updateTileVisual: (tileId: string, patch: VisualPatch, options?: EditOptions) => void
  /** Changes only the places of these tiles. */
  updateTilesLayout: (tiles: Pick<DashboardTile, 'id' | 'layout'>[]) => void
  /** Offers to undo the removal. */
  removeTile: (tileId: string) => void
  toggleCrossFilter: (selection: CrossFilter) => void
  clearCrossFilters: () => void
  updateDashboardConfig: (patch: Partial<DashboardConfig>) => void
  setDashboardBackground: (background: BackgroundConfig) => void
}

/** Each rejects when the back end does; the caller tells the user. */
export interface SavedInsightActions {
  /** Never rejects: without an answer the list is empty. */
  loadSavedInsights: (connectionId: string | null) => Promise<void>
  /** Null without a draft. Edits made during the save stay, unsaved. */
  saveDraft: (homeId?: string) => Promise<InsightRecord | null>
  /** Stores the visual that the first rows gave to a saved insight, or to a tile of a saved dashboard. */
  saveFirstVisual: (homeId: string) => Promise<void>
  /** Null, as below, when there is no such insight. */
  renameInsight: (insightId: string, name: string) => Promise<InsightRecord | null>
  duplicateInsight: (insightId: string) => Promise<InsightRecord | null>
  /** Also closes the insight's tab. */
  deleteInsight: (insightId: string) => Promise<void>
}
