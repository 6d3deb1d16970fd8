/*
 * Decides what fills a tile: a notice while it loads or has no rows, a failure message, or the
 * visual itself inside an error boundary. For a visual it gathers the rows, the filters in force,
 * the cross-filter wiring and, for a scorecard, its sources, and hands them to VisualView.
 * Everything is read from the insights and workbench stores by the tile's id. Selectors are kept
 * narrow and their results stable, so that a change to one tile doesn't redraw the others.
 */
import { CircleAlert } from 'lucide-react'
import { memo, type ReactNode, useMemo } from 'react'
import { useShallow } from 'zustand/react/shallow'
import { ViewBoundary } from '@/frontend/common/ViewBoundary'
import { isLostForAll } from '@/frontend/insights/dashboards/LostServerNotice'
import { describeScope } from '@/frontend/insights/exports/viewNotes'
import { useInsightsStore } from '@/frontend/insights/insightsStore'
import type { TileDatasetEntry } from '@/frontend/insights/store/insightSession'
import { withMetricActions } from '@/frontend/insights/studio/scorecard/withMetricActions'
import { tileToDraft } from '@/frontend/insights/tileDraft'
import { useChosenLegend } from '@/frontend/insights/useChosenLegend'
import { useStreetBasemap } from '@/frontend/insights/useStreetBasemap'
import { VisualView } from '@/frontend/insights/VisualView'
import type { ScorecardHost, VisualProps } from '@/frontend/insights/visuals/visual'
import { useWorkbenchStore } from '@/frontend/state/workbench/workbenchStore'
import { Button } from '@/frontend/ui/Button'
import { Spinner } from '@/frontend/ui/Spinner'
import type { RowValues } from '@/shared/data/cellValue'
import {
  findFollowedCrossFilters,
  findHeededCrossFilters,
  findKnownCrossFilters,
  getTileEffectiveFilters,
} from '@/shared/insights/dashboard/crossFilters'
import type { DashboardTile } from '@/shared/insights/dashboardTile'
import type { ScorecardMetricResult } from '@/shared/insights/engine/scorecard/scorecardResult'
import type { InsightFilter } from '@/shared/insights/insightFilter'

/**
 * One shared array, so that a tile without a dataset passes the same reference at each render and
 * memos that depend on the rows aren't run again.
 */
const NO_ROWS: RowValues[] = []

/**
 * The inner box is centred by auto margins, which shrink to nothing when the text is taller than
 * the tile, so its start can still be scrolled to.
 */
const Notice = ({ role = 'status', children }: { role?: 'status' | 'alert'; children: ReactNode }) => (
  <div role={role} className="flex h-full overflow-y-auto px-4 py-2 text-secondary text-sm">
    <div className="m-auto flex max-w-md items-center gap-2">{children}</div>
  </div>
)

const Failure = ({ message, action }: { message: string; action?: ReactNode }) => (
  <Notice role="alert">
    <CircleAlert className="size-4 text-rose-fg" />
    <span className="wrap-anywhere select-text">{message}</span>
    {action}
  </Notice>
)

/**
 * The fallback of the ViewBoundary below: it gets the message of the failure and a function that
 * tries the drawing again.
 */
const showFailedVisual = (message: string, retry: () => void) => (
  <Failure
    message={`This tile could not be drawn. ${message}`}
    action={
      <Button size="small" onClick={retry}>
        Try Again
      </Button>
    }
  />
)

type HostProps = Pick<
  VisualProps,
  'compactTile' | 'presentationMode' | 'transparentBackground' | 'motion' | 'onRequestExpand'
>

interface TileVisualProps extends HostProps {
  tile: DashboardTile
}

/** Keeps its results, so that a selection in another tile redraws only the tiles that it filters. */
const useCrossFiltering = (tile: DashboardTile, entry: TileDatasetEntry) => {
  const toggleCrossFilter = useInsightsStore((state) => state.toggleCrossFilter)
  // The finder may build a new array at each call. The shallow comparison keeps the earlier one
  // while its members are the same, and the memo of the filters relies on that.
  const followed = useInsightsStore(
    useShallow(({ crossFilters }) => findFollowedCrossFilters(tile, entry, crossFilters)),
  )
  // Computed at each render, but the memo below hands out the earlier result until the tile's
  // filters, the followed selections or the dataset change. Moving or resizing a tile therefore
  // leaves the reference as it was.
  const nextFilters = getTileEffectiveFilters(tile, entry, followed)
  // biome-ignore lint/correctness/useExhaustiveDependencies: the tile's place doesn't change its filters
  const filters = useMemo(() => nextFilters, [tile.filters, followed, entry.dataset])

  const crossFilters = useInsightsStore(
    useShallow((state) => findKnownCrossFilters(tile, state.crossFilters)),
  )
  // Only an explicit `false` stops a tile from filtering others; a tile without the setting is a
  // source.
  const isSource = tile.crossFilterSource !== false
  // A tile that isn't a source still gets a callback, one that does nothing, so the visual can
  // call it without checking.
  const crossFiltering = useMemo(
    () => ({
      sourceTileId: tile.id,
      isSource,
      crossFilters,
      onCrossFilter: isSource ? toggleCrossFilter : () => {},
    }),
    [tile.id, isSource, crossFilters, toggleCrossFilter],
  )
  return { filters, crossFiltering }
}

/** Passes on all filters behind the shown figure: the tile's own, and those of the other tiles. */
const drill = (
  metric: ScorecardMetricResult,
  tile: DashboardTile,
  filters: InsightFilter[],
  entry: TileDatasetEntry,
) => {
  // Reads the store at the moment of the click, so the component needs no subscription to the
  // draft or the selections for this. Without a draft there is nothing to drill into.
  const { draft, ...session } = useInsightsStore.getState()
  if (!draft) return
  // The filters come last because they replace the tile's own, which the effective filters passed
  // in already account for.
  const insight = { ...tileToDraft(tile, draft), filters }
  const crossFilters = findHeededCrossFilters(tile, session.crossFilters)
  const data = { rows: entry.dataset?.rows ?? NO_ROWS, fields: entry.classifiedFields }
  withMetricActions((actions) =>
    actions.handleDrillScorecardMetric(metric, { insight, crossFilters, ...data }),
  )
}

const useScorecardHost = (
  tile: DashboardTile,
  entry: TileDatasetEntry,
  filters: InsightFilter[],
): ScorecardHost | undefined => {
  // Stays undefined for any other kind of tile, which makes the hook return undefined and spares
  // such tiles a redraw when scorecard sources change.
  const sources = useInsightsStore((state) =>
    tile.visualType === 'scorecard' ? state.scorecardSources : undefined,
  )
  const isLoading = useInsightsStore((state) => sources !== undefined && state.scorecardSourcesLoading)
  const dialect = useWorkbenchStore((state) => state.catalog?.dialect)
  return (
    sources && {
      sources,
      isLoading,
      rowsTruncated: entry.dataset?.truncated,
      // Drills with the same filters and entry that this render drew, so the rows match the figure
      // that was clicked.
      onDrillMetric: (metric) => drill(metric, tile, filters, entry),
      onRetrySource: () =>
        useInsightsStore.getState().refreshTileScorecardSources(tile.id, dialect, { force: true }),
    }
  )
}

/**
 * Apart from TileVisual so that its hooks run only once there is an entry to draw, and so that an
 * error thrown in them is caught by the boundary around it.
 */
const DrawnTile = ({ tile, entry, ...host }: TileVisualProps & { entry: TileDatasetEntry }) => {
  const connectionId = useInsightsStore((state) => state.draft?.connectionId ?? '')
  const { streetBasemap, streetConsent } = useStreetBasemap()
  // Taken without a subscription: an action is only called, so a change in the store needn't
  // redraw the tile for it.
  const { updateTileVisual } = useInsightsStore.getState()
  const openExportModal = useWorkbenchStore((state) => state.openExportModal)
  const crossFiltered = useCrossFiltering(tile, entry)
  const scorecard = useScorecardHost(tile, entry, crossFiltered.filters)
  const legend = useChosenLegend(tile.id)
  return (
    <>
      <VisualView
        {...host}
        {...crossFiltered}
        scorecard={scorecard}
        settings={tile}
        rows={entry.dataset?.rows ?? NO_ROWS}
        classifiedFields={entry.classifiedFields}
        title={tile.title}
        scope={describeScope(tile, entry.dataset).join(' · ')}
        storageKey={tile.sourceInsightId ?? tile.id}
        legend={legend}
        streetBasemap={streetBasemap}
        onChange={(patch, options) => updateTileVisual(tile.id, patch, options)}
        onExportData={(table, tableName) =>
          openExportModal({ ...table, connectionId, tableName, totalRowCount: table.rows.length })
        }
      />
      {streetConsent}
    </>
  )
}

/** The visual of a tile, on its card or enlarged, or what stands in for it while there are no rows. */
export const TileVisual = memo((props: TileVisualProps) => {
  // The checks below run in order, from no entry at all to an entry with nothing to draw. An entry
  // that still has a dataset passes both error checks, so a failed refresh keeps the old rows on
  // show and TileLoadMark reports the error.
  const { tile } = props
  const entry = useInsightsStore((state) => state.tileDatasets[tile.id])
  const connectionId = useInsightsStore((state) => state.draft?.connectionId)
  // Only the first load shows the spinner here. When a tile that has loaded reads its rows again,
  // the old visual stays.
  if (!entry || (entry.loading && !entry.hasLoaded)) {
    return (
      <Notice>
        <Spinner /> Loading tile…
      </Notice>
    )
  }
  // The dashboard says so once.
  if (isLostForAll(connectionId, entry.error) && !entry.dataset) return <Notice>Not loaded</Notice>
  // Reached only by an error that the check above didn't put down to the lost connection, so the
  // tile tells its own message.
  if (entry.error && !entry.dataset) return <Failure message={entry.error} />
  // A scorecard is let through without rows, since it also draws from its own sources, passed by
  // useScorecardHost.
  if (!entry.dataset?.rows.length && tile.visualType !== 'scorecard') return <Notice>No matching rows</Notice>
  return (
    <ViewBoundary fallback={showFailedVisual}>
      <DrawnTile {...props} entry={entry} />
    </ViewBoundary>
  )
})
