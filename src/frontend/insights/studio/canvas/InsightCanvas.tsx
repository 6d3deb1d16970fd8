/*
 * Decides what the studio shows for a draft: loading, a closed sandbox, an error, the starter view
 * or the visual itself. The choice depends on whether a dataset is there. Without one, loading and
 * errors take the whole area; with one, the visual stays and problems appear as callouts above it.
 * The outer component settles the background first, because the content has to know whether to
 * draw transparently. Edits made in the visual go back to the store.
 */
import { CircleAlert, Rows3 } from 'lucide-react'
import { useMemo } from 'react'
import { BackgroundSurface } from '@/frontend/appearance/BackgroundSurface'
import { useBackground } from '@/frontend/appearance/useBackground'
import { ViewLoading } from '@/frontend/common/ViewLoading'
import { ClosedSandbox } from '@/frontend/federation/ClosedSandbox'
import { describeMissingColumns } from '@/frontend/insights/describeMissingColumns'
import { useInsightsStore } from '@/frontend/insights/insightsStore'
import { refreshInsight } from '@/frontend/insights/studio/refreshInsight'
import { useScorecardHost } from '@/frontend/insights/studio/scorecard/useScorecardHost'
import { autoBuildVisual, handleAutoPlaceField } from '@/frontend/insights/studio/shelves/shelfActions'
import { openInsightSql } from '@/frontend/insights/studio/source/openInsightSql'
import { useChosenLegend } from '@/frontend/insights/useChosenLegend'
import { VisualView } from '@/frontend/insights/VisualView'
import { listLeftOut } from '@/frontend/insights/visuals/findUnshownValues'
import { isMultiMetricScorecard } from '@/frontend/insights/visuals/scorecard/scorecardType'
import type { VisualEditing, VisualProps } from '@/frontend/insights/visuals/visual'
import { useWorkbenchStore } from '@/frontend/state/workbench/workbenchStore'
import { Button } from '@/frontend/ui/Button'
import { Callout } from '@/frontend/ui/Callout'
import { cx } from '@/frontend/ui/cx'
import { EmptyState } from '@/frontend/ui/EmptyState'
import type { RowValues } from '@/shared/data/cellValue'
import { isSandboxClosed } from '@/shared/federation/federationConnectionId'
import type { InsightRecord } from '@/shared/insights/insightRecord'
import { hasOwnRows } from '@/shared/insights/source/hasOwnRows'
import { StarterState } from './StarterState'

const FAILED = 'Unable to Load Data Source'
/**
 * One shared array, so that the selector for rows gives the same value each time. A new [] on each
 * call would look like a change to the store hook and cause needless renders.
 */
const NO_ROWS: RowValues[] = []

const Retry = ({ size }: { size?: 'small' }) => (
  <Button size={size} onClick={refreshInsight}>
    Retry
  </Button>
)

interface InsightCanvasProps
  extends Pick<VisualProps, 'ref' | 'streetBasemap'>,
    Pick<VisualEditing, 'onReport'> {
  /**
   * The draft comes from the parent, but the rows belonging to it are read from the store.
   */
  draft: InsightRecord
  onBrowseSources: () => void
}

const MissingColumns = ({ draft }: Pick<InsightCanvasProps, 'draft'>) => {
  // Undefined stands for a load in progress and null for no dataset. While loading, the old
  // dataset is withheld, so its columns aren't compared with a draft that may already have moved
  // on.
  const dataset = useInsightsStore((state) => (state.datasetLoading ? undefined : state.dataset))
  const missing = describeMissingColumns(draft, dataset)
  return (
    missing && (
      <Callout kind="warning" title="The data have changed">
        {missing}
      </Callout>
    )
  )
}

const LeftOutTexts = ({ draft: { visualType, encoding } }: Pick<InsightCanvasProps, 'draft'>) => {
  const dataset = useInsightsStore((state) => state.dataset)
  // Searching the dataset for left out values is repeated only if the visual type, the encoding or
  // the data change. Renaming the insight or changing its style doesn't trigger it.
  const leftOut = useMemo(
    () => listLeftOut({ visualType, encoding }, dataset),
    [visualType, encoding, dataset],
  )
  return leftOut.length > 0 && <Callout kind="warning">{leftOut.join(' · ')}</Callout>
}

type ContentProps = InsightCanvasProps & Pick<VisualProps, 'transparentBackground'>

const StudioVisual = ({ draft, onReport, ref, streetBasemap, transparentBackground }: ContentProps) => {
  const rows = useInsightsStore((state) => state.dataset?.rows ?? NO_ROWS)
  const classifiedFields = useInsightsStore((state) => state.classifiedFields)
  const updateVisual = useInsightsStore((state) => state.updateVisual)
  const openExportModal = useWorkbenchStore((state) => state.openExportModal)
  const presentMode = useWorkbenchStore((state) => state.presentMode)
  // These hooks have to stay above the early return for empty rows. Otherwise their number would
  // differ between renders, which React doesn't allow.
  const scorecard = useScorecardHost(draft)
  const legend = useChosenLegend(useInsightsStore((state) => state.homeId))
  const { id, name, connectionId, visualType, filters } = draft
  // A scorecard is drawn even with 0 rows; the other visuals give way to the message.
  if (rows.length === 0 && visualType !== 'scorecard') {
    return (
      <EmptyState icon={Rows3} title="Query returned 0 rows">
        Try a different source or clear filters to visualize data.
      </EmptyState>
    )
  }
  // The draft's id is the storage key, so two insights with the same name don't share one.
  // Presentation mode is passed on for scorecards only.
  return (
    <VisualView
      ref={ref}
      settings={draft}
      rows={rows}
      filters={filters}
      classifiedFields={classifiedFields}
      title={name}
      storageKey={id}
      legend={legend}
      transparentBackground={transparentBackground}
      streetBasemap={streetBasemap}
      onChange={updateVisual}
      onExportData={(table, tableName) =>
        openExportModal({ ...table, connectionId, tableName, totalRowCount: table.rows.length })
      }
      presentationMode={visualType === 'scorecard' && presentMode}
      scorecard={scorecard}
      editing={{ onReport, onQuickAddField: handleAutoPlaceField, onAutoBuild: autoBuildVisual }}
    />
  )
}

const Content = (props: ContentProps) => {
  const { draft, onBrowseSources } = props
  const hasDataset = useInsightsStore((state) => state.dataset !== null)
  const isLoading = useInsightsStore((state) => state.datasetLoading)
  const error = useInsightsStore((state) => state.datasetError)

  const { connectionId } = draft
  // Stays false unless there is an error that means a closed sandbox for this connection. Opening
  // the sandbox starts a refresh, which replaces the view once it succeeds.
  const closed = error !== null && isSandboxClosed(connectionId, error) && (
    <ClosedSandbox
      connectionId={connectionId}
      onOpened={() => void useInsightsStore.getState().refreshActiveDataset('duckdb')}
    />
  )

  // The order of these checks matters. Loading comes first, so an error still in the state doesn't
  // hide a running attempt, and the closed sandbox comes before the general error because it
  // offers a way to open it.
  if (!hasDataset && isLoading) return <ViewLoading text="Loading dataset…" />
  if (!hasDataset && closed) return <div className="px-4 pt-3">{closed}</div>
  // A scorecard with several metrics goes on to the visual in spite of the error, which then
  // appears as a callout above it.
  if (!hasDataset && error && !isMultiMetricScorecard(draft)) {
    return (
      <div role="alert" className="h-full">
        <EmptyState
          icon={CircleAlert}
          title={FAILED}
          actions={
            <>
              <Retry />
              <Button variant="quiet" onClick={openInsightSql}>
                Open SQL in Editor
              </Button>
            </>
          }
        >
          {error}
        </EmptyState>
      </div>
    )
  }
  // Nothing has been loaded and nothing failed, so a source is still to be chosen. Sources with
  // their own rows and scorecards with several metrics need no dataset to go on.
  if (!hasDataset && !hasOwnRows(draft.source) && !isMultiMetricScorecard(draft)) {
    return <StarterState visualType={draft.visualType} onBrowse={onBrowseSources} />
  }
  // The strip above the visual shows the closed sandbox or the error, not both, and disappears
  // when it has no content.
  return (
    <div className="flex h-full flex-col">
      <div className="flex flex-col gap-3 px-4 pt-3 empty:hidden">
        {closed ||
          (error && (
            <Callout kind="error" title={FAILED} action={<Retry size="small" />}>
              {error}
            </Callout>
          ))}
        <MissingColumns draft={draft} />
        <LeftOutTexts draft={draft} />
      </div>
      <div className="min-h-0 flex-1">
        <StudioVisual {...props} />
      </div>
    </div>
  )
}

/** The insight drawn by the visual of its kind, or what stands in for it, on the insight's background. */
export const InsightCanvas = (props: InsightCanvasProps) => {
  const background = useBackground('insight', props.draft.background)
  const hasRows = useInsightsStore((state) => Boolean(state.dataset?.rows.length))
  // Key figures with rows get no card around them, as they have their own. With 0 rows the empty
  // message is shown instead, and that does need the card on an active background.
  const bringsOwnCards = props.draft.visualType === 'kpi' && hasRows
  return (
    <BackgroundSurface data-testid="insight-background-surface" resolution={background} className="h-full">
      <div
        className={cx(
          'min-h-0 flex-1',
          background.active &&
            !bringsOwnCards &&
            'kx-glass-card m-4 overflow-hidden rounded-2xl border border-hairline shadow-card',
        )}
      >
        <Content {...props} transparentBackground={background.active} />
      </div>
    </BackgroundSurface>
  )
}
