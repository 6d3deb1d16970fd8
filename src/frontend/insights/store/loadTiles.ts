/*
 * Loads the rows of dashboard tiles and keeps one entry for each tile in the dashboard's session.
 * awaitTiles first marks the tiles as loading under a common run number; loadTiles then queries
 * their sources, sharing results among tiles, and writes each tile's entry as soon as it is ready.
 * An entry that a later run has taken over is left alone. A tile without fields gets its first
 * visual in the same update as its rows, and that visual is then saved. The `demand` string
 * records what an entry was loaded for, which is how outdated tiles are found.
 */
import { getPreferredRowLimit } from '@/frontend/common/preferredRowLimit'
import { useFederationStore } from '@/frontend/federation/federationStore'
import { shapeTile } from '@/frontend/insights/drafts/shapeTile'
import { runReadOnlySourceQuery } from '@/frontend/insights/source/runReadOnlySourceQuery'
import { isMultiMetricScorecard } from '@/frontend/insights/visuals/scorecard/scorecardType'
import type { SqlDialect } from '@/shared/data/sqlDialect'
import { extractErrorMessage } from '@/shared/errorMessage'
import { getOrMake } from '@/shared/getOrMake'
import type { DashboardTile } from '@/shared/insights/dashboardTile'
import { buildScorecardExecutionPlan } from '@/shared/insights/engine/scorecard/sourcePlan'
import { hasNoFields } from '@/shared/insights/engine/shelf/hasNoFields'
import type { InsightRecord } from '@/shared/insights/insightRecord'
import type { InsightSource } from '@/shared/insights/insightSource'
import type { ClassifiedField } from '@/shared/insights/recognition/classifiedField'
import { getInsightDialect } from '@/shared/insights/source/getInsightDialect'
import { getSourceCacheKey } from '@/shared/insights/source/getSourceCacheKey'
import { hasOwnRows } from '@/shared/insights/source/hasOwnRows'
import type { GetInsights, SetInsights } from './actionGroup'
import type { InsightSession, TileDatasetEntry } from './insightSession'
import type { RefreshOptions } from './insightsActions'
import { withClassifier } from './loadDataset'
import { changeUnedited } from './markEdited'
import { loadScorecardSources } from './scorecardSourceActions'
import { changeHome, findHome } from './sessions'

const NO_ROWS = { dataset: null, classifiedFields: [], hasLoaded: false }
const NO_SOURCE = { ok: false, error: 'No data source configured for this tile.' } as const
const LOAD_FAILED = 'Failed to load tile data.'

/**
 * Shared by all dashboards and only ever counted up, so no two calls of awaitTiles get the same
 * number.
 */
let lastRun = 0

/** A stored tile without a source uses its dashboard's. */
const sourceOf = (tile: DashboardTile, dashboard: InsightRecord): InsightSource =>
  tile.source ?? dashboard.source

/**
 * A tile has no overrides of its own here: they come from the insight it was made from, with saved
 * insights searched before those of the sandbox. The result is undefined if there is none.
 */
const overridesOf = ({ sourceInsightId }: DashboardTile, savedInsights: InsightRecord[]) =>
  [...savedInsights, ...useFederationStore.getState().sandboxSavedInsights].find(
    ({ id }) => id === sourceInsightId,
  )?.fieldOverrides

/** Only what the rows depend on: a note that is written on a metric reloads nothing. */
const describeDemand = (tile: DashboardTile, dashboard: InsightRecord): string =>
  JSON.stringify([
    sourceOf(tile, dashboard),
    isMultiMetricScorecard(tile) &&
      buildScorecardExecutionPlan(tile.scorecardConfig).map(({ jobKey }) => jobKey),
  ])

/**
 * A tile that was never loaded has no entry, so its demand is undefined and it counts as outdated.
 */
export const findOutdatedTiles = ({ draft, tileDatasets }: InsightSession): DashboardTile[] =>
  (draft.tiles ?? []).filter((tile) => tileDatasets[tile.id]?.demand !== describeDemand(tile, draft))

/** Marks these tiles as loading. Drops rows of another source, which would be drawn wrongly. */
export const awaitTiles = (set: SetInsights, homeId: string, tiles: DashboardTile[]): number => {
  const run = ++lastRun
  const begin = ({ draft, tileDatasets }: InsightSession) => {
    const entries = tiles.map((tile): [string, TileDatasetEntry] => {
      const demand = describeDemand(tile, draft)
      const earlier = tileDatasets[tile.id]
      // After a change from source A to source B the demands differ and the tile starts empty.
      // Reloading A keeps the rows of A in view.
      const rows = earlier?.demand === demand ? earlier : NO_ROWS
      return [tile.id, { ...rows, loading: true, error: null, demand, run }]
    })
    return { tileDatasets: { ...tileDatasets, ...Object.fromEntries(entries) } }
  }
  set((state) => changeHome(state, homeId, begin))
  return run
}

const isBare = (session: InsightSession | undefined, tileId: string): boolean =>
  session?.draft.tiles?.some((tile) => tile.id === tileId && hasNoFields(tile)) ?? false

/** In the step that brings its rows, so that a tile is never drawn, saved or exported between the two. */
const giveFirstVisual = (
  session: InsightSession,
  tileId: string,
  { dataset, classifiedFields }: TileDatasetEntry,
  streetBasemapEnabled: boolean,
): Partial<InsightSession> => {
  // The check is made on the current session, so a tile that was given fields or removed during
  // the load is left as it is.
  if (!dataset || !isBare(session, tileId)) return {}
  const shape = (tile: DashboardTile) =>
    tile.id === tileId ? shapeTile(tile, dataset.rows, { classifiedFields, streetBasemapEnabled }) : tile
  return changeUnedited(session, (draft) => ({ ...draft, tiles: draft.tiles?.map(shape) }))
}

interface TileLoad extends RefreshOptions {
  homeId: string
  tiles: DashboardTile[]
  dialect: SqlDialect | undefined
}

/** Loads tiles of a dashboard, which gets their rows whether it is still in front or not. */
export const loadTiles = async (set: SetInsights, get: GetInsights, load: TileLoad): Promise<void> => {
  const { homeId, tiles, preserveOnError } = load
  const dashboard = findHome(get(), homeId)?.draft
  if (!dashboard || tiles.length === 0) return
  const dialect = getInsightDialect(dashboard.connectionId, load.dialect)
  const run = awaitTiles(set, homeId, tiles)
  // Both maps live for this call only. With three tiles on one source, of which two have equal
  // overrides, there is one query and two classifications. The map of queries holds promises, so
  // tiles that start together share a query that is still running.
  const queries = new Map<string, ReturnType<typeof withClassifier>>()
  const profiles = new Map<string, ClassifiedField[]>()

  const readRows = async (tile: DashboardTile): Promise<Partial<TileDatasetEntry>> => {
    const source = sourceOf(tile, dashboard)
    const key = getSourceCacheKey(source, getPreferredRowLimit())
    const query = () => withClassifier(runReadOnlySourceQuery(dashboard.connectionId, source, dialect))
    const arrived = hasOwnRows(source) ? await getOrMake(queries, key, query) : NO_SOURCE
    if (!arrived.ok) {
      const error = arrived.error || (tile.sourceInsightId ? LOAD_FAILED : 'Failed to load data source.')
      // Returns the error alone: it is merged over the entry, whose rows therefore stay. Rows of
      // another source don't count here, as awaitTiles has already dropped them.
      if (preserveOnError && findHome(get(), homeId)?.tileDatasets[tile.id]?.dataset) return { error }
      // The sources of a scorecard's own metrics report their own errors.
      return { ...NO_ROWS, ...(isMultiMetricScorecard(tile) ? { hasLoaded: true } : { error }) }
    }
    const overrides = overridesOf(tile, get().savedInsights)
    const classifiedFields = getOrMake(profiles, JSON.stringify([key, overrides]), () =>
      arrived.classify(overrides),
    )
    return { dataset: arrived.dataset, classifiedFields, hasLoaded: true }
  }

  const loadTile = async (tile: DashboardTile) => {
    // The entry is written only after the scorecard sources have settled too, so the tile counts
    // as loading until both are done.
    const [rows] = await Promise.all([
      // An error must neither leave the tile loading for ever nor stop the other tiles.
      readRows(tile).catch((error) => ({ ...NO_ROWS, error: extractErrorMessage(error) || LOAD_FAILED })),
      loadScorecardSources(set, get, { homeId, settings: tile, dialect, force: true, preserveOnError }),
    ])
    const receive = (session: InsightSession): Partial<InsightSession> => {
      const earlier = session.tileDatasets[tile.id]
      // The entry is gone or belongs to a later load, which will clear `loading` itself.
      if (earlier?.run !== run) return {}
      const entry = { ...earlier, ...rows, loading: false }
      return {
        tileDatasets: { ...session.tileDatasets, [tile.id]: entry },
        ...giveFirstVisual(session, tile.id, entry, get().streetBasemapEnabled),
      }
    }
    // Compared before and after the update: only a tile that turned from bare to shaped in this
    // step has a first visual to save. A failed load leaves it bare, so nothing is saved.
    const wasBare = isBare(findHome(get(), homeId), tile.id)
    set((state) => changeHome(state, homeId, receive))
    if (wasBare && !isBare(findHome(get(), homeId), tile.id)) await get().saveFirstVisual(homeId)
  }
  await Promise.all(tiles.map(loadTile))
}
