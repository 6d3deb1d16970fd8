/*
 * Changes the dashboard in front and has the rows of its tiles loaded. Edits of tiles pass through
 * `editTiles`, which does nothing unless that session is a dashboard, and which decides whether
 * the change has to be saved. Work that waits for queries or for an undo holds on to the `homeId`
 * and looks the session up again, because the user may have changed tabs or edited the dashboard
 * meanwhile. Removed tiles stay in the session's `removedTiles`, so that undo can find their
 * places.
 */
import { insightToTile, newTile } from '@/frontend/insights/drafts/newTile'
import { askForParametersAgain } from '@/frontend/insights/source/runReadOnlySourceQuery'
import { applyVisualPatch, type EditOptions } from '@/frontend/insights/visuals/visualPatch'
import { offerUndo } from '@/frontend/shell/toasts'
import { workbench } from '@/frontend/shell/workbench'
import { normalizeBackgroundConfig } from '@/shared/appearance/normalizeBackgroundConfig'
import type { SqlDialect } from '@/shared/data/sqlDialect'
import { toggleSelection } from '@/shared/insights/dashboard/crossFilters'
import { byOrder } from '@/shared/insights/dashboard/grid'
import type { DashboardTile } from '@/shared/insights/dashboardTile'
import type { InsightRecord } from '@/shared/insights/insightRecord'
import type { InsightActionGroup } from './actionGroup'
import type { InsightSession } from './insightSession'
import type { DashboardActions } from './insightsActions'
import { awaitTiles, findOutdatedTiles, loadTiles } from './loadTiles'
import { changeUnedited, markEdited } from './markEdited'
import { loadScorecardSources } from './scorecardSourceActions'
import { changeHome, findHome } from './sessions'
import { syncTiles } from './syncTiles'

type TilesChange = (tiles: DashboardTile[]) => DashboardTile[]

/**
 * If no tile has this id, the tiles stay as they are.
 */
const changeTile =
  (tileId: string, change: (tile: DashboardTile) => DashboardTile): TilesChange =>
  (tiles) =>
    tiles.map((tile) => (tile.id === tileId ? change(tile) : tile))

/** Each tile with its place among `all` as its order. */
const numberTiles = (tiles: DashboardTile[], all: DashboardTile[]): DashboardTile[] =>
  tiles.map((tile) => ({ ...tile, layout: { ...tile.layout, order: all.indexOf(tile) } }))

/**
 * Only the `removed` tiles are gone. They keep their places among all tiles, to which they may return. In the list,
 * which the page follows, the others stay where they are, and one that returns is the last, like a new one.
 */
const removeOnly = (session: InsightSession, removed: DashboardTile[]): Partial<InsightSession> => {
  const { draft, removedTiles } = session
  const present = draft.tiles ?? []
  // Puts the removed tiles back among the present ones. An order counts places among all tiles, so
  // the lower ones must go in first: with a and c present and b removed from place 1, the result
  // is a, b, c.
  const all = removedTiles.reduce(
    (tiles, tile) => tiles.toSpliced(tile.layout.order, 0, tile),
    present.toSorted(byOrder),
  )
  const isPresent = (tile: DashboardTile) => removed.every(({ id }) => id !== tile.id)
  // The list and the numbers come from different sequences. If b returns to a and c, the list is
  // a, c, b, with the orders 0, 2, 1.
  const tiles = numberTiles([...present, ...removedTiles].filter(isPresent), all.filter(isPresent))
  // Filtered from `all`, so the removed tiles are in ascending order, as the insertion above needs
  // them next time.
  const gone = all.filter((tile) => !isPresent(tile))
  return { ...markEdited(session, { ...draft, tiles }), removedTiles: numberTiles(gone, all) }
}

export const createDashboardActions: InsightActionGroup<DashboardActions> = (set, get) => {
  const findDashboard = (homeId = get().homeId): InsightSession | undefined => {
    const session = findHome(get(), homeId)
    return session?.draft.visualType === 'dashboard' ? session : undefined
  }

  // With `markDirty` false the change leaves nothing to save.
  const editTiles = (change: TilesChange, { markDirty = true }: EditOptions = {}) => {
    const dashboard = findDashboard()
    if (!dashboard) return
    const edit = (draft: InsightRecord) => ({ ...draft, tiles: change(draft.tiles ?? []) })
    set(markDirty ? markEdited(dashboard, edit(dashboard.draft)) : changeUnedited(dashboard, edit))
  }

  const addTile = async (tile: DashboardTile, dialect: SqlDialect | undefined) => {
    if (!findDashboard()) return
    // The tile appears before its rows are there. Nothing is awaited up to the reading of `homeId`
    // below, so both lines concern the same dashboard.
    editTiles((tiles) => [...tiles, tile])
    await loadTiles(set, get, { homeId: get().homeId, tiles: [tile], dialect })
  }

  const countTiles = () => get().draft?.tiles?.length ?? 0

  /** If the stored list changed while this one was read, the stored one is newer. */
  const readSavedInsights = async (connectionId: string): Promise<InsightRecord[]> => {
    const { savedInsights: known, savedInsightsConnectionId } = get()
    // If the list cannot be read, the one in the store is used.
    const savedInsights = await workbench.insights.list(connectionId).catch(() => known)
    // The store holds the list of another connection, which must not be overwritten with this one.
    if (connectionId !== savedInsightsConnectionId) return savedInsights
    if (get().savedInsights === known) set({ savedInsights })
    return get().savedInsights
  }

  return {
    refreshDashboardTiles: async (dialect, options) => {
      const { homeId, draft } = findDashboard() ?? {}
      if (!homeId || !draft) return
      if (!options?.preserveOnError) askForParametersAgain()
      awaitTiles(set, homeId, draft.tiles ?? [])
      const insights = await readSavedInsights(draft.connectionId)
      try {
        // Works on the session as it is now, not on the draft from above, which may have been
        // edited while the list was read.
        set((state) => changeHome(state, homeId, (session) => syncTiles(session, insights)))
      } finally {
        // The tiles have to load even if a damaged insight made `syncTiles` fail.
        const tiles = findDashboard(homeId)?.draft.tiles ?? []
        // The tiles were looked up again after the sync, which can have changed their sources; if
        // the dashboard is gone, the list is empty.
        await loadTiles(set, get, { homeId, tiles, dialect, ...options })
      }
    },

    loadOutdatedTiles: async (dialect) => {
      const session = findDashboard()
      if (!session) return
      const { homeId, draft } = session
      await Promise.all([
        loadTiles(set, get, { homeId, tiles: findOutdatedTiles(session), dialect }),
        ...(draft.tiles ?? []).map((settings) =>
          loadScorecardSources(set, get, { homeId, settings, dialect, onlySummaries: true }),
        ),
      ])
    },

    addTileFromSavedInsight: async (insight, dialect) => {
      const tile = insightToTile(insight, countTiles(), countTiles())
      if (tile) await addTile(tile, dialect)
    },

    addTileFromSource: async (source, title, dialect) => {
      // The `y` shelf starts empty and is filled once the rows show which fields there are.
      const encoding = { y: [], showLegend: true }
      const tile = newTile({ title, visualType: 'bar', source, encoding, filters: [] }, countTiles())
      await addTile(tile, dialect)
    },

    updateTile: (tileId, patch) => editTiles(changeTile(tileId, (tile) => ({ ...tile, ...patch }))),

    updateTileVisual: (tileId, patch, options) =>
      editTiles(
        changeTile(tileId, (tile) => applyVisualPatch(tile, patch, get().streetBasemapEnabled)),
        options,
      ),

    updateTilesLayout: (arranged) => {
      // Takes nothing but layouts from `arranged`, which may be older than the draft. Tiles that
      // it lacks keep their place, and newer rows or titles are not undone.
      const layouts = new Map(arranged.map(({ id, layout }) => [id, layout]))
      editTiles((tiles) => tiles.map((tile) => ({ ...tile, layout: layouts.get(tile.id) ?? tile.layout })))
    },

    removeTile: (tileId) => {
      const session = findDashboard()
      const tile = session?.draft.tiles?.find(({ id }) => id === tileId)
      if (!session || !tile) return
      const { homeId, tileDatasets, crossFilters } = session
      // The rows are kept here for undo, while the session lets go of them.
      const { [tileId]: rows, ...otherDatasets } = tileDatasets
      const otherFilters = crossFilters.filter(({ sourceTileId }) => sourceTileId !== tileId)
      set({
        ...removeOnly(session, [...session.removedTiles, tile]),
        tileDatasets: otherDatasets,
        crossFilters: otherFilters,
      })

      // Gets the session as it is at the time of undo, so later edits stay. Rows return only if
      // they had finished loading at the removal, and of the selections only those of this tile
      // are added again.
      const restore = (session: InsightSession) => ({
        ...removeOnly(
          session,
          session.removedTiles.filter(({ id }) => id !== tileId),
        ),
        ...(rows?.loading === false && { tileDatasets: { ...session.tileDatasets, [tileId]: rows } }),
        crossFilters: [...session.crossFilters, ...crossFilters.filter((one) => !otherFilters.includes(one))],
      })
      // Finds the dashboard by `homeId`, so undo also works while another tab is in front.
      offerUndo(`Removed "${tile.title}"`, () => set((state) => changeHome(state, homeId, restore)))
    },

    // Selections are not part of the draft, so they leave nothing to save.
    toggleCrossFilter: (selection) =>
      set(({ crossFilters }) => ({ crossFilters: toggleSelection(crossFilters, selection) })),
    clearCrossFilters: () => set({ crossFilters: [] }),

    updateDashboardConfig: (patch) => {
      const { draft, updateDraft } = get()
      // Later spreads win: `animateOnLoad` is true only until the draft or the patch says
      // otherwise, and settings that the patch does not name are kept.
      updateDraft({ dashboardConfig: { animateOnLoad: true, ...draft?.dashboardConfig, ...patch } })
    },
    setDashboardBackground: (background) =>
      get().updateDashboardConfig({ background: normalizeBackgroundConfig(background) }),
  }
}
