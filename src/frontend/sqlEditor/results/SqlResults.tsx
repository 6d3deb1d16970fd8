/*
 * Puts together the result area of the shown SQL tab: the grid when there are rows to show, else a
 * toolbar above the body. One outcome is read at the top and handed to the toolbar, the body and
 * the callbacks of the grid, so that they all speak of the same run. Whether the messages are in
 * front is local state tied to a result, while the height and the view state of the grid live with
 * the tab in the workbench store. The start of the toolbar is built once and placed in whichever
 * layout is drawn.
 */
import { useState } from 'react'
import { KeepsFocus } from '@/frontend/common/KeepsFocus'
import { ResultsHeightButton } from '@/frontend/grids/ResultsHeightButton'
import { RowsStatus } from '@/frontend/grids/RowsStatus'
import { SqlResultsGrid } from '@/frontend/grids/SqlResultsGrid'
import type { GridExportPayload } from '@/frontend/grids/sqlResultsGridProps'
import { useRoleStore } from '@/frontend/roles/roleStore'
import { useShownSqlTab } from '@/frontend/sqlEditor/useShownSqlTab'
import { writeGridToSql } from '@/frontend/sqlEditor/writeGridToSql'
import { visualizeSqlResult } from '@/frontend/state/workbench/handOffs/visualizeSqlResult'
import { shownSqlTab } from '@/frontend/state/workbench/sql/sqlTab'
import { useWorkbenchStore } from '@/frontend/state/workbench/workbenchStore'
import { Toolbar, ToolbarSpacer } from '@/frontend/ui/Toolbar'
import { withoutSqlSuffix } from '@/shared/queries/withoutSqlSuffix'
import { ResultsBody } from './ResultsBody'
import { ResultsStart } from './ResultsStart'
import { type Outcome, useOutcome } from './useOutcome'

/**
 * Connection, session and SQL come from the outcome, as the tab may have moved to another
 * connection while its old rows stay in view. The table name comes from the title that is shown
 * now. The rows are spread last, so their fields win over others of the same name.
 */
const exportRows = ({ executedSql: sql, result, resultSetIndex }: Outcome, rows: GridExportPayload): void => {
  if (!result) return
  const state = useWorkbenchStore.getState()
  const tableName = withoutSqlSuffix(shownSqlTab(state).title)
  const { connectionId, ownSession } = result
  state.openExportModal({ connectionId, tableName, sql, resultSetIndex, ownSession, ...rows })
}

/**
 * A selection has to be passed again by its text. Otherwise undefined leaves the choice to the
 * tab, whose text may by now hold a filter from the grid that the last run didn't have.
 */
const rerun = ({ tabId, executedSql, ranSelection }: Outcome): void => {
  void useWorkbenchStore.getState().runSqlInTab(tabId, ranSelection ? executedSql : undefined)
}

/** Saved queries keep the widths of their columns from one start of the program to the next. */
const useColumnSizingKey = (resultSetIndex: number): string | undefined => {
  const connectionId = useWorkbenchStore((state) => state.activeConnectionId)
  // For connection c1, the second result of an unsaved tab t1 gets "c1:tab:t1:rs1". With saved
  // query q1 it is "c1:sq:q1:rs1", which doesn't depend on the id of the tab.
  const owner = useShownSqlTab(({ id, savedQueryId }) => (savedQueryId ? `sq:${savedQueryId}` : `tab:${id}`))
  return connectionId ? `${connectionId}:${owner}:rs${resultSetIndex}` : undefined
}

/** Where a result has nothing else to show, its messages come to the front by themselves. */
const useMessagesTab = (resultId: string | undefined, isOnlyMessages: boolean) => {
  // The choice is stored with the id of the result it was made for. A new result has another id,
  // so an old choice stops counting without an effect to reset it.
  const [choice, setChoice] = useState<{ resultId: string | undefined; shows: boolean }>()
  // Without the first check, no choice at all would match a tab that has no result yet, as both
  // ids would be undefined.
  const isChosenHere = choice !== undefined && choice.resultId === resultId
  return {
    showMessagesTab: isChosenHere ? choice.shows : isOnlyMessages,
    setShowMessagesTab: (shows: boolean) => setChoice({ resultId, shows }),
  }
}

export const SqlResults = () => {
  const outcome = useOutcome()
  const { tabId, running, error, result, resultSetIndex, resultSet, maximized } = outcome
  const hasMessages = Boolean(result?.messages?.length)
  // A result with messages but no result set opens on its messages.
  const { showMessagesTab, setShowMessagesTab } = useMessagesTab(result?.queryId, hasMessages && !resultSet)
  const columnSizingStorageKey = useColumnSizingKey(resultSetIndex)
  const gridState = useShownSqlTab((tab) => tab.resultsGridState)
  const showsInsights = useRoleStore((state) => state.capabilities.showInsights)
  // These are actions, so they are read without a subscription that would draw the view anew.
  const { setSqlTabResultsMaximized, setSqlTabResultsGridState } = useWorkbenchStore.getState()

  // Columns decide, not rows: a SELECT that finds nothing still gets its grid, while a statement
  // without columns goes to the body.
  const showsRows = !running && error === null && Boolean(resultSet?.columns.length)

  const toggleMaximize = () => setSqlTabResultsMaximized(tabId, !maximized)
  const start = (
    <ResultsStart outcome={outcome} showMessagesTab={showMessagesTab} onShowMessages={setShowMessagesTab} />
  )
  // The key of the grid joins tab, result index and query. A change in one of them mounts a new
  // grid, which starts from the view state stored with the tab instead of what the old grid held.
  return (
    <KeepsFocus>
      <RowsStatus resultSet={showsRows && resultSet} queryId={result?.queryId} />
      {resultSet && showsRows && !showMessagesTab ? (
        <SqlResultsGrid
          key={`${tabId}:${resultSetIndex}:${result?.queryId}`}
          resultSet={resultSet}
          leftToolbar={start}
          resultsMaximized={maximized}
          onToggleMaximize={toggleMaximize}
          columnSizingStorageKey={columnSizingStorageKey}
          initialViewState={gridState}
          onViewStateChange={(state) => setSqlTabResultsGridState(tabId, state)}
          onQueryTransformChange={(transform) => writeGridToSql(tabId, transform)}
          sqlSyncedFromGrid={outcome.isAheadOfRows}
          onRerunQuery={() => rerun(outcome)}
          onVisualize={
            showsInsights
              ? () => visualizeSqlResult(shownSqlTab(useWorkbenchStore.getState()), resultSet)
              : undefined
          }
          onExport={(rows) => exportRows(outcome, rows)}
        />
      ) : (
        <div className="flex h-full flex-col">
          <Toolbar aria-label="Results" size="small" wraps className="bg-subtle">
            {start}
            <ToolbarSpacer />
            <ResultsHeightButton maximized={maximized} onToggle={toggleMaximize} />
          </Toolbar>
          <div className="min-h-0 flex-1 overflow-y-auto">
            <ResultsBody outcome={outcome} showMessagesTab={showMessagesTab} />
          </div>
        </div>
      )}
    </KeepsFocus>
  )
}
