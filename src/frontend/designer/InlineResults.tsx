/*
 * Shows what a run of the visual query gave: a grid for a result with columns, otherwise a small
 * toolbar with a status or an error below it. The drawer takes its collapsed state from its parent
 * and reads the run and its result from the workbench store. A run that starts or ends opens the
 * drawer and scrolls it into view. When the SQL changes afterwards the rows stay, but are dimmed
 * and marked as coming from the earlier query.
 */
import { ChevronDown, ChevronUp, X } from 'lucide-react'
import { memo, useEffect, useRef } from 'react'
import { KeepsFocus } from '@/frontend/common/KeepsFocus'
import { ClosedSandbox } from '@/frontend/federation/ClosedSandbox'
import { RowLimitIndicator } from '@/frontend/grids/RowLimitIndicator'
import { RowsStatus } from '@/frontend/grids/RowsStatus'
import { SqlResultsGrid } from '@/frontend/grids/SqlResultsGrid'
import { useRoleStore } from '@/frontend/roles/roleStore'
import { useWorkbenchStore } from '@/frontend/state/workbench/workbenchStore'
import { Button } from '@/frontend/ui/Button'
import { Callout } from '@/frontend/ui/Callout'
import { cx } from '@/frontend/ui/cx'
import { IconButton } from '@/frontend/ui/IconButton'
import { Spinner } from '@/frontend/ui/Spinner'
import { Toolbar } from '@/frontend/ui/Toolbar'
import type { QueryResult, ResultSet } from '@/shared/data/queryResult'
import { findUnquotedText } from '@/shared/designer/findUnquotedText'
import { isSandboxClosed } from '@/shared/federation/federationConnectionId'
import { formatSqlStringLiteral } from '@/shared/sql/literals'
import { detectSqlRowLimit } from '@/shared/sql/rowLimits/findTopLevelLimitClause'
import { exportResult, visualizeResult } from './handOffs'
import { StatusPill } from './PaneHeading'

const { getState } = useWorkbenchStore

/**
 * The parent owns and saves the collapsed state; the drawer only asks for a change through
 * onCollapse.
 */
interface DrawerProps {
  collapsed: boolean
  onCollapse: (collapsed: boolean) => void
}

const ToggleButton = ({ collapsed, onCollapse }: DrawerProps) => (
  <Button
    size="small"
    variant="quiet"
    icon={collapsed ? ChevronUp : ChevronDown}
    title={collapsed ? undefined : 'Collapse results drawer'}
    aria-expanded={!collapsed}
    className="-ml-1.5 font-semibold"
    onClick={() => {
      // Maximizing ends first. A collapsed drawer that was still maximized would keep the panes
      // above hidden and leave the view almost empty.
      getState().setWizardInlineResultsMaximized(false)
      onCollapse(!collapsed)
    }}
  >
    Query Results
  </Button>
)

/**
 * Clearing the result is what closes the drawer, since BrackwellView draws it only during a run or
 * while there is a result.
 */
const CloseButton = () => (
  <IconButton
    icon={X}
    size="small"
    label="Close inline query results"
    tooltip="Close results"
    onClick={getState().clearWizardInlineResult}
  />
)

const RowLimit = ({ result, resultSet }: { result: QueryResult; resultSet: ResultSet }) => {
  // The limit set in the graph wins, then one found in the SQL text, and 0 stands for neither.
  // With 50 in the graph the text isn't even searched.
  const activeLimit = useWorkbenchStore(
    ({ wizardIr, wizardSql }) => wizardIr.limit ?? detectSqlRowLimit(wizardSql, wizardIr.dialect) ?? 0,
  )
  return (
    <RowLimitIndicator
      rowCount={resultSet.rowCount}
      totalRowCount={resultSet.totalRowCountEstimate}
      truncated={resultSet.truncated}
      leftOut={resultSet.leftOut}
      executionTimeMs={result.executionTimeMs}
      activeLimit={activeLimit}
      helperNote="Updates visual query limit & re-runs"
      onSelectLimit={(limit) => void getState().setWizardLimit(limit)}
    />
  )
}

/** The rows stay while the query is changed, and must not pass for those of the new one. */
const useIsOutdated = () =>
  useWorkbenchStore(
    ({ wizardInlineResult, wizardSql }) =>
      wizardInlineResult !== null && wizardInlineResult.writtenSql !== wizardSql.trim(),
  )

/**
 * The current SQL is trimmed before the comparison, so spaces added at its ends don't count as a
 * change. Undoing an edit makes the texts equal again and takes the pill away.
 */
const OutdatedPill = () =>
  useIsOutdated() && (
    <StatusPill tone="amber" title="The query has changed since it ran. Run it to see what it returns now.">
      From the query before
    </StatusPill>
  )

/**
 * The drawer's own props are gathered by the rest pattern and handed on to the toggle, which here
 * sits in the grid's toolbar.
 */
const GridFace = ({
  result,
  resultSet,
  ...drawer
}: DrawerProps & { result: QueryResult; resultSet: ResultSet }) => {
  const isMaximized = useWorkbenchStore((state) => state.wizardInlineResultsMaximized)
  // Without this capability the grid is given no handler for visualizing.
  const showsInsights = useRoleStore((state) => state.capabilities.showInsights)
  // Column widths are kept per connection and saved query: connection c1 with query q7 gives
  // c1:sq:q7:rs0. Unsaved queries on c1 share c1:wizard:rs0, and without an active connection
  // there is no key.
  const widthsKey = useWorkbenchStore(({ activeConnectionId, wizardSavedQueryId }) =>
    activeConnectionId
      ? `${activeConnectionId}:${wizardSavedQueryId ? `sq:${wizardSavedQueryId}` : 'wizard'}:rs0`
      : undefined,
  )
  return (
    <SqlResultsGrid
      resultSet={resultSet}
      leftToolbar={
        <>
          <ToggleButton {...drawer} />
          <RowLimit result={result} resultSet={resultSet} />
          <OutdatedPill />
          <CloseButton />
        </>
      }
      resultsMaximized={isMaximized}
      onToggleMaximize={() => getState().setWizardInlineResultsMaximized(!isMaximized)}
      columnSizingStorageKey={widthsKey}
      onVisualize={showsInsights ? () => visualizeResult(result) : undefined}
      onExport={(rows) => exportResult(result, rows)}
    />
  )
}

const UnquotedText = ({ error }: { error: string }) => {
  // Looks for the text in the graph as it stands now, not as it was when the run failed. The
  // literal is written for the graph's dialect, and when nothing is found no hint is drawn.
  const text = useWorkbenchStore(({ wizardIr }) => {
    const found = findUnquotedText(wizardIr, error)
    return found && formatSqlStringLiteral(found, wizardIr.dialect)
  })
  return (
    text && (
      <p className="pt-2">
        A text in the criteria needs single quotes: <code className="font-mono">{text}</code>
      </p>
    )
  )
}

const Status = ({ isRunning, error }: { isRunning: boolean; error: string | undefined }) => {
  const connectionId = useWorkbenchStore((state) => state.wizardConnectionId)
  // A run under way comes before an old error, so a second try shows the spinner at once. The test
  // is against undefined, so an error with an empty message is still shown as one.
  if (!isRunning && error !== undefined) {
    return (
      <div className="overflow-y-auto p-3">
        {isSandboxClosed(connectionId, error) ? (
          <ClosedSandbox connectionId={connectionId} onOpened={() => void getState().runWizardInline()} />
        ) : (
          <Callout kind="error">
            <pre className="whitespace-pre-wrap font-mono text-sm leading-5">{error}</pre>
            <UnquotedText error={error} />
          </Callout>
        )}
      </div>
    )
  }
  // Reached during a run, or after one without an error that gave no columns to draw.
  return (
    <p role="status" className="flex flex-1 items-center justify-center gap-2.5 text-secondary">
      {isRunning && <Spinner className="size-4 text-accent" />}
      {isRunning ? 'Running visual query…' : 'Query returned no rows.'}
    </p>
  )
}

/** The drawer that a run opens below the query. */
export const InlineResults = memo((drawer: DrawerProps) => {
  // Neither prop changes while the canvas is being resized, so memo spares the grid a render for
  // each step of the drag.
  const { collapsed, onCollapse } = drawer
  const isRunning = useWorkbenchStore((state) => state.wizardRunning)
  const result = useWorkbenchStore((state) => state.wizardInlineResult)
  // A failed run counts as having no result set, even if it carries some. Of several sets only the
  // first is shown.
  const resultSet = result?.error === undefined ? result?.resultSets[0] : undefined
  const isOutdated = useIsOutdated()
  const section = useRef<HTMLElement>(null)

  // Runs when a run starts and again when its result arrives, so a drawer collapsed in between
  // opens once more. Later collapsing changes none of the dependencies and is left alone.
  useEffect(() => {
    if (!isRunning && !result) return
    // The opening set here isn't on the page yet, which is why the scrolling waits for the next
    // frame.
    onCollapse(false)
    // In a low window the panes above leave it no room.
    const frame = requestAnimationFrame(() => section.current?.scrollIntoView({ block: 'nearest' }))
    // Drops a scroll still waiting when the run's state changes again or the drawer goes away.
    return () => cancelAnimationFrame(frame)
  }, [isRunning, result, onCollapse])

  return (
    <section
      ref={section}
      aria-label="Query Results"
      className={cx(
        'grid grid-cols-1 border-line not-first:border-t',
        isOutdated && '**:[[role=grid]]:opacity-50',
        collapsed ? 'flex-none' : 'min-h-44 flex-[4_1_220px] grid-rows-1 contain-size',
      )}
    >
      <KeepsFocus>
        <RowsStatus resultSet={!isRunning && resultSet} queryId={result?.queryId} />
        {result && resultSet?.columns.length && !collapsed && !isRunning ? (
          <GridFace result={result} resultSet={resultSet} {...drawer} />
        ) : (
          <div className="flex h-full flex-col">
            <Toolbar aria-label="Results" size="small" bare={collapsed} className="shrink-0 bg-subtle">
              <ToggleButton {...drawer} />
              {result && resultSet && (
                <StatusPill tone="mint">
                  {resultSet.rowCount.toLocaleString()} rows · {result.executionTimeMs} ms
                </StatusPill>
              )}
              {!isRunning && <OutdatedPill />}
              <CloseButton />
            </Toolbar>
            {!collapsed && <Status isRunning={isRunning} error={result?.error} />}
          </div>
        )}
      </KeepsFocus>
    </section>
  )
})
