/*
 * Puts insights and dashboards into the store's sessions and loads or reloads the data they show.
 * Most ways in build a draft, hand it to showInsight and then ask for rows, in that order, because
 * the loaders get no draft and find what to load through the store. What is in front decides
 * whether it may be replaced and which kind of visual the next draft takes over. Saved insights
 * that are already open are brought forward instead of being opened twice.
 */
import { savePreferredRowLimit } from '@/frontend/common/preferredRowLimit'
import { createBlankDraft } from '@/frontend/insights/drafts/createBlankDraft'
import { newDraft } from '@/frontend/insights/drafts/newDraft'
import { insightToTile } from '@/frontend/insights/drafts/newTile'
import { findVisual } from '@/frontend/insights/insightVisuals'
import {
  askForParametersAgain,
  type SourceQueryOutcome,
} from '@/frontend/insights/source/runReadOnlySourceQuery'
import { isTileDraft } from '@/frontend/insights/tileDraft'
import { useLibraryStore } from '@/frontend/library/libraryStore'
import type { ResultSet } from '@/shared/data/queryResult'
import type { SqlDialect } from '@/shared/data/sqlDialect'
import { hasNoFields } from '@/shared/insights/engine/shelf/hasNoFields'
import type { InsightRecord } from '@/shared/insights/insightRecord'
import type { InsightSource } from '@/shared/insights/insightSource'
import { hasOwnRows } from '@/shared/insights/source/hasOwnRows'
import { datasetFromResultSet } from '@/shared/insights/source/insightDataset'
import { DEFAULT_ROW_LIMIT } from '@/shared/sql/rowLimits/rowLimit'
import type { InsightActionGroup } from './actionGroup'
import { createEmptyInsight } from './emptyInsight'
import type { InsightSession, WorkingInsight } from './insightSession'
import type { OpenActions, RefreshOptions } from './insightsActions'
import type { InsightsState } from './insightsState'
import { loadDataset, receiveDataset } from './loadDataset'
import { loadOpenInsights } from './loadOpenInsights'
import { changeSessions, showInsight } from './sessions'
import { openStored } from './syncTiles'

/**
 * A dashboard counts even without tiles. Other kinds need a source with rows of its own or at
 * least one scorecard metric; an empty metrics list counts as none.
 */
const hasFigures = ({ visualType, source, scorecardConfig }: InsightRecord): boolean =>
  visualType === 'dashboard' || hasOwnRows(source) || Boolean(scorecardConfig?.metrics?.length)

/** Whether the draft has unsaved work on rows or metrics. If not, another insight may replace it. */
const holdsWork = ({ draft, dirty, untouched, activeInsightId }: InsightsState): boolean => {
  // No draft holds no work, while a dashboard always does, even an unedited one.
  if (!draft || draft.visualType === 'dashboard') return draft !== null
  // A draft that is dirty but was never saved isn't work by itself, because openSource marks its
  // drafts dirty from the start. Opening table after table therefore reuses one place until the
  // user edits something, which sets untouched.
  return hasFigures(draft) && (untouched !== null || (dirty && activeInsightId !== null))
}

/** Nothing has been chosen or typed yet. */
const isBlank = ({ draft, untouched }: InsightsState): boolean =>
  draft !== null && !untouched && !hasFigures(draft)

/** Whether these rows have the columns that a scorecard's figures come from. */
const readsFrom = ({ scorecardConfig }: InsightRecord, { columns }: ResultSet): boolean => {
  // Without a scorecardConfig both bound fields are undefined, and the answer is true.
  const { mode, metrics = [], singleQueryBindings: bound } = scorecardConfig ?? {}
  const fields =
    mode === 'multi_metric'
      ? metrics.flatMap(({ actualSource: source }) =>
          source.kind === 'primary_dataset' ? source.valueField : [],
        )
      : [bound?.metricField, bound?.actualField]
  // A scorecard whose metrics all read other sources names no field here, and every() on an empty
  // list is true. With two such metrics, metrics.length is 2 and fields.length is 0, so the answer
  // is false.
  const isFromElsewhere = metrics.length > 0 && fields.length === 0
  // Fields that aren't chosen yet are skipped, so ['sales', undefined] needs just a column named
  // sales, in the same letter case.
  return !isFromElsewhere && fields.every((field) => !field || columns.some(({ name }) => name === field))
}

export const createOpenActions: InsightActionGroup<OpenActions> = (set, get) => {
  // What is passed as more wins over both the empty session and the draft.
  const open = (draft: InsightRecord, more: Partial<WorkingInsight> = {}) =>
    set((state) => {
      const opened = { ...createEmptyInsight(), draft, ...more }
      // A blank draft gives way only to one that brings rows, so a second blank insight doesn't
      // take the place of the first.
      const givesWay = state.draft === null || (isBlank(state) && hasOwnRows(draft.source))
      return showInsight(state, draft.id, opened, givesWay)
    })

  // Loads the rows and the scorecard sources side by side. As force comes after the options,
  // sources that have loaded before run again whatever the caller passed.
  const loadAll = ({ source }: InsightRecord, dialect?: SqlDialect, options?: RefreshOptions) => {
    if (!options?.preserveOnError) askForParametersAgain()
    return Promise.all([
      hasOwnRows(source) && loadDataset(set, get, dialect),
      get().refreshScorecardSources(dialect, { ...options, force: true }),
    ])
  }

  /** The first rows choose the visual, unless the user's current kind of visual is one that is kept. */
  const openSource = async (
    { connectionId, source, name }: { connectionId: string; source: InsightSource; name: string },
    dialect: SqlDialect,
    sessionKey?: string,
  ) => {
    // With a sessionKey the draft goes to that session, so the visual in front has no say in its
    // kind.
    const earlier = sessionKey === undefined ? get().draft?.visualType : undefined
    const kept = findVisual(earlier)?.starter
    // A table named Sales becomes "Sales Insight", a saved query keeps its own name, and a kept
    // visual adds its suffix to either.
    const draft = newDraft({
      connectionId,
      name: kept ? `${name} ${kept.nameSuffix}` : source.kind === 'table' ? `${name} Insight` : name,
      visualType: kept && earlier ? earlier : 'bar',
      source,
    })
    // A set openedDraft lets the first rows still choose the visual; openSavedInsight leaves it
    // null for insights that have fields.
    const opened = { ...createEmptyInsight(), draft, openedDraft: draft, dirty: true }
    set((state) =>
      sessionKey === undefined
        ? showInsight(state, draft.id, opened, !holdsWork(state))
        : showInsight(state, sessionKey, opened),
    )
    askForParametersAgain()
    await loadDataset(set, get, dialect)
  }

  /** Keeps the user's current kind of visual if it is a pivot grid or a scorecard. */
  const openRows = (
    {
      name,
      ...content
    }: Pick<InsightRecord, 'connectionId' | 'source' | 'scorecardConfig'> & { name?: string },
    rows: Promise<SourceQueryOutcome>,
  ) => {
    // Has to be read before open() puts the new draft in front.
    const kind = get().draft?.visualType
    const kept = kind === 'pivot_grid' || kind === 'scorecard' ? kind : undefined
    const titles = { pivot_grid: 'Pivot Breakdown', scorecard: 'Executive Scorecard' }
    const draft = newDraft({
      ...content,
      name: name?.trim() || (kept ? titles[kept] : ''),
      visualType: kept ?? 'bar',
    })
    // The draft is shown while the rows may still be on their way; receiveDataset waits for them.
    open(draft, { dirty: true, openedDraft: draft })
    return receiveDataset(set, get, rows)
  }

  return {
    createNewBlankInsight: (connectionId, visualType = 'bar') =>
      open(createBlankDraft(connectionId, visualType)),

    createNewDashboard: async (connectionId, initialInsights = [], dialect) => {
      // Dashboards are left out, and so are insights that give no tile. The order is counted
      // before the latter are dropped, so three insights of which the second gives none are
      // numbered 0 and 2.
      const tiles = initialInsights
        .filter(({ visualType }) => visualType !== 'dashboard')
        .flatMap((insight, order) => insightToTile(insight, order) ?? [])
      const draft = newDraft({
        connectionId,
        name: 'Untitled Dashboard',
        visualType: 'dashboard',
        source: tiles[0]?.source ?? { kind: 'sql', sql: '', title: 'Dashboard' },
        dashboardConfig: { animateOnLoad: true },
        tiles,
      })
      // Taking all tiles out again leads back to this clean state, so markEdited then finds
      // nothing to save.
      const untouched = { draft: { ...draft, tiles: [] }, dirty: false }
      open(draft, tiles.length > 0 ? { dirty: true, untouched } : {})
      if (tiles.length > 0) await get().refreshDashboardTiles(dialect)
    },

    openSavedInsight: async (insight, dialect) => {
      const { activeSessionKey, sessions, draft, activateSession } = get()
      // A parked session comes back with its unsaved edits, and nothing is loaded here. The lookup
      // by id works because saveDraft moves a session to its saved id.
      if (sessions[insight.id]) return activateSession(insight.id)
      if (activeSessionKey === insight.id && draft) return
      if (insight.visualType === 'dashboard') {
        open(insight, { activeInsightId: insight.id, ...openStored(insight, get().savedInsights) })
        return get().refreshDashboardTiles(dialect)
      }
      // Saved before its first rows came: now they choose its visual, but not its name.
      const openedDraft = hasNoFields(insight) ? { ...insight, name: '' } : null
      // Without an activeInsightId, a later save sends no id and so doesn't claim to be an
      // existing insight.
      const activeInsightId = isTileDraft(insight, get().savedInsights) ? null : insight.id
      open(insight, { activeInsightId, openedDraft })
      await loadAll(insight, dialect)
    },

    openFromResultSet: (connectionId, source, resultSet, executionTimeMs, name) => {
      const { draft } = get()
      // The scorecard in front passes its settings on only if the connection is the same and the
      // new rows have the columns it reads.
      const scorecardConfig =
        draft?.visualType === 'scorecard' &&
        draft.connectionId === connectionId &&
        readsFrom(draft, resultSet)
          ? draft.scorecardConfig
          : undefined
      const dataset = datasetFromResultSet(source, resultSet, executionTimeMs)
      // The rows are already here, so they go in as a settled success and take the same path as a
      // run that is still going.
      return openRows({ connectionId, source, name, scorecardConfig }, Promise.resolve({ ok: true, dataset }))
    },

    // The columns of a run aren't known yet, so unlike openFromResultSet it can't tell whether
    // scorecard settings would fit and passes none on.
    openFromRun: (connectionId, source, rows, name) => openRows({ connectionId, source, name }, rows),

    openFromTable: (connectionId, { schema, name, fullName }, dialect, sessionKey) => {
      const source = { kind: 'table', schema, tableName: name, fullName, maxRows: DEFAULT_ROW_LIMIT } as const
      return openSource({ connectionId, source, name }, dialect, sessionKey)
    },

    openFromSavedQuery: (connectionId, { id, name, sql }, dialect, sessionKey) => {
      const source = {
        kind: 'saved_query',
        savedQueryId: id,
        nameSnapshot: name,
        sqlSnapshot: sql,
        maxRows: DEFAULT_ROW_LIMIT,
      } as const
      return openSource({ connectionId, source, name }, dialect, sessionKey)
    },

    setSourceMaxRows: async (maxRows, dialect) => {
      const { draft, updateDraft, refreshActiveDataset } = get()
      if (!draft || draft.visualType === 'dashboard') return
      savePreferredRowLimit(maxRows)
      // Must come before the refresh, which reads the draft from the store again. The limit would
      // otherwise apply only to the next load.
      updateDraft({ source: { ...draft.source, maxRows, isLimitChosen: true } })
      await refreshActiveDataset(dialect)
    },

    retryFailedLoads: (connectionId, dialect) =>
      loadOpenInsights(set, get, { connectionId, dialect, onlyMissing: true }),

    showStored: async (connectionId, dialect) => {
      // Sessions with unsaved edits are passed over, so the stored insight doesn't overwrite them.
      const isMeant = ({ draft, dirty }: InsightSession) => draft.connectionId === connectionId && !dirty
      const { savedInsights } = get()
      const takeStored = ({ activeInsightId }: InsightSession) => {
        const stored = savedInsights.find(({ id }) => id === activeInsightId)
        return stored ? { ...openStored(stored, savedInsights), tried: null } : {}
      }
      // The stored settings go in first, so that the loads that follow work from them. A session
      // whose insight isn't in the list stays as it is.
      set((state) => changeSessions(state, isMeant, takeStored))
      await loadOpenInsights(set, get, { connectionId, dialect, onlyMissing: false })
    },

    refreshActiveDataset: async (dialect, options) => {
      const { draft, activeInsightId } = get()
      if (!draft) return
      // Only saved insights have an id to record.
      if (activeInsightId) {
        useLibraryStore.getState().recordItemAccess(draft.connectionId, 'insights', activeInsightId)
      }
      if (draft.visualType === 'dashboard') return get().refreshDashboardTiles(dialect, options)
      await loadAll(draft, dialect, options)
    },
  }
}
