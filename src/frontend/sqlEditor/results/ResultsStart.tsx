import { MessageSquareText } from 'lucide-react'
import { RowLimitIndicator } from '@/frontend/grids/RowLimitIndicator'
import { useShownSqlTab } from '@/frontend/sqlEditor/useShownSqlTab'
import { useWorkbenchStore } from '@/frontend/state/workbench/workbenchStore'
import { Tag } from '@/frontend/ui/Tag'
import { detectSqlRowLimit } from '@/shared/sql/rowLimits/findTopLevelLimitClause'
import { DEFAULT_ROW_LIMIT } from '@/shared/sql/rowLimits/rowLimit'
import { Choice, hasColumns, ResultChoices } from './ResultChoices'
import type { Outcome } from './useOutcome'

const RowLimit = ({ outcome }: { outcome: Outcome }) => {
  const { tabId, result, resultSet, executedSql, maxRows = DEFAULT_ROW_LIMIT, running } = outcome
  const ownLimit = detectSqlRowLimit(executedSql, result?.dialect)
  const hasRows = hasColumns(resultSet)
  return (
    <RowLimitIndicator
      rowCount={hasRows ? resultSet?.rowCount : undefined}
      totalRowCount={resultSet?.totalRowCountEstimate}
      truncated={resultSet?.truncated}
      leftOut={resultSet?.leftOut}
      // The last run's time would pass for that of the new one.
      executionTimeMs={running ? undefined : (result?.executionTimeMs ?? 0)}
      activeLimit={ownLimit ?? maxRows}
      helperNote={ownLimit ? 'Updates query TOP / LIMIT & re-runs' : 'Sets result row limit & re-runs'}
      // A choice runs the text again, which would repeat an INSERT.
      disabled={running || !hasRows}
      onSelectLimit={(limit) => void useWorkbenchStore.getState().setSqlTabMaxRows(tabId, limit)}
    />
  )
}

/** Results stay in view when the connection changes. This tag then tells where they are from. */
const EarlierConnection = ({ id }: { id: string }) => {
  const ownConnectionId = useShownSqlTab((tab) => tab.connectionId)
  const name = useWorkbenchStore(({ activeConnectionId, connections }) =>
    id === (ownConnectionId ?? activeConnectionId)
      ? undefined
      : (connections.find((profile) => profile.id === id)?.name ?? 'a closed connection'),
  )
  return name && <Tag tone="amber">{`From ${name}`}</Tag>
}

interface ResultsStartProps {
  outcome: Outcome
  showMessagesTab: boolean
  onShowMessages: (shows: boolean) => void
}

/** The start of the toolbar above whatever a run has brought: which part of it is shown, and how many rows. */
export const ResultsStart = ({ outcome, showMessagesTab, onShowMessages }: ResultsStartProps) => {
  const { tabId, result, resultSet, error, ranSelection } = outcome
  const messageCount = result?.messages?.length ?? 0
  return (
    <>
      {/* A script of many statements leaves room for what they brought. */}
      <div className="-m-0.5 flex max-h-22 min-w-0 flex-wrap items-center gap-1.5 overflow-y-auto p-0.5">
        <strong className="mr-1 ml-1 font-semibold">Results</strong>
        {result && <EarlierConnection id={result.connectionId} />}
        {ranSelection && <Tag tone="sky">Selection</Tag>}
        {result && resultSet && (
          <ResultChoices
            resultSets={result.resultSets}
            shownAt={result.resultSets.indexOf(resultSet)}
            isChosen={!showMessagesTab}
            onChoose={(at) => {
              onShowMessages(false)
              useWorkbenchStore.getState().setActiveResultSetIndex(tabId, at)
            }}
          />
        )}
      </div>
      {messageCount > 0 && (
        <Choice chosen={showMessagesTab} icon={MessageSquareText} onClick={() => onShowMessages(true)}>
          {`Messages (${messageCount})`}
        </Choice>
      )}
      {result && error === null && <RowLimit outcome={outcome} />}
    </>
  )
}
