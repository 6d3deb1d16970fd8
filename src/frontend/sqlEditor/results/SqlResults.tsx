import { useState } from 'react'
import { ResultsHeightButton } from '@/frontend/grids/ResultsHeightButton'
import { SqlResultsGrid } from '@/frontend/grids/SqlResultsGrid'
import { useRoleStore } from '@/frontend/roles/roleStore'
import { isHere } from '@/frontend/shell/coming'
import { useShownSqlTab } from '@/frontend/sqlEditor/useShownSqlTab'
import { writeGridToSql } from '@/frontend/sqlEditor/writeGridToSql'
import { useWorkbenchStore } from '@/frontend/state/workbench/workbenchStore'
import { Toolbar, ToolbarSpacer } from '@/frontend/ui/Toolbar'
import { exportRows, rerun, visualize } from './handOffs'
import { KeepsFocus } from './KeepsFocus'
import { ResultsBody } from './ResultsBody'
import { ResultsStart } from './ResultsStart'
import { useOutcome } from './useOutcome'

/** Saved queries keep the widths of their columns from one start of the program to the next. */
const useColumnSizingKey = (resultSetIndex: number): string | undefined => {
  const connectionId = useWorkbenchStore((state) => state.activeConnectionId)
  const owner = useShownSqlTab(({ id, savedQueryId }) => (savedQueryId ? `sq:${savedQueryId}` : `tab:${id}`))
  return connectionId ? `${connectionId}:${owner}:rs${resultSetIndex}` : undefined
}

/** Where a result has nothing else to show, its messages come to the front by themselves. */
const useMessagesTab = (resultId: string | undefined, isOnlyMessages: boolean) => {
  const [choice, setChoice] = useState<{ resultId: string | undefined; shows: boolean }>()
  const isChosenHere = choice !== undefined && choice.resultId === resultId
  return {
    showsMessages: isChosenHere ? choice.shows : isOnlyMessages,
    setShowsMessages: (shows: boolean) => setChoice({ resultId, shows }),
  }
}

export const SqlResults = () => {
  const outcome = useOutcome()
  const { tabId, running, error, result, resultSetIndex, resultSet, maximized } = outcome
  const hasMessages = Boolean(result?.messages?.length)
  const { showsMessages, setShowsMessages } = useMessagesTab(result?.queryId, hasMessages && !resultSet)
  const columnSizingStorageKey = useColumnSizingKey(resultSetIndex)
  const gridState = useShownSqlTab((tab) => tab.resultsGridState)
  const showsInsights = useRoleStore((state) => state.capabilities.showInsights)
  const { setSqlTabResultsMaximized, setSqlTabResultsGridState } = useWorkbenchStore.getState()

  const toggleMaximize = () => setSqlTabResultsMaximized(tabId, !maximized)
  const start = (
    <ResultsStart outcome={outcome} showsMessages={showsMessages} onShowMessages={setShowsMessages} />
  )
  return (
    <KeepsFocus>
      {resultSet?.columns.length && !running && error === null && !showsMessages ? (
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
          onVisualize={showsInsights ? () => visualize(outcome, resultSet) : undefined}
          onExport={isHere('exports') ? (rows) => exportRows(outcome, rows) : undefined}
        />
      ) : (
        <div className="flex h-full flex-col">
          <Toolbar aria-label="Results" size="small" className="h-auto! min-h-9 flex-wrap bg-subtle py-1">
            {start}
            <ToolbarSpacer />
            <ResultsHeightButton maximized={maximized} onToggle={toggleMaximize} />
          </Toolbar>
          <div className="min-h-0 flex-1 overflow-y-auto">
            <ResultsBody outcome={outcome} showsMessages={showsMessages} />
          </div>
        </div>
      )}
    </KeepsFocus>
  )
}
