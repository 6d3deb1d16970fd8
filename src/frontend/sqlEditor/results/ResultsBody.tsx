/*
 * Draws the result area when there is no grid to show: a run under way, a cancelled run, the hint
 * to press Run, an error, a success note or messages. The checks go in that order and the first
 * three return early, so a new run hides the error of the last one. While a run is drawn, the
 * sessions are read again and again, and the text beside the spinner follows from what they say
 * about waiting queries.
 */
import { CircleCheck, CircleStop, Play } from 'lucide-react'
import { useEffect } from 'react'
import { ClosedSandbox } from '@/frontend/federation/ClosedSandbox'
import { useShownSqlTab } from '@/frontend/sqlEditor/useShownSqlTab'
import { readSessions } from '@/frontend/state/workbench/connections/userSessions'
import { shownSqlTab } from '@/frontend/state/workbench/sql/sqlTab'
import { useWorkbenchStore } from '@/frontend/state/workbench/workbenchStore'
import { EmptyState } from '@/frontend/ui/EmptyState'
import { Spinner } from '@/frontend/ui/Spinner'
import { shortcutText } from '@/frontend/ui/shortcut'
import { QUERY_CANCELLED } from '@/shared/data/queryResult'
import { isSandboxClosed } from '@/shared/federation/federationConnectionId'
import { ErrorPanel } from './ErrorPanel'
import type { Outcome } from './useOutcome'

const Messages = ({ messages }: { messages: string[] }) => (
  <ul className="flex flex-col gap-1.5">
    {messages.map((message, index) => (
      <li
        // biome-ignore lint/suspicious/noArrayIndexKey: messages come once and stay
        key={index}
        className="select-text whitespace-pre-wrap rounded-md border border-line bg-subtle px-3 py-1.5 font-mono text-sm leading-5 [overflow-wrap:anywhere]"
      >
        {message}
      </li>
    ))}
  </ul>
)

/**
 * Looks for the session whose waiting list holds the shown tab's query, then asks whether a
 * different tab has a query running on that session's connection. The selector gives a plain
 * boolean, so the store draws this anew just when the answer changes.
 */
const useIsWaiting = (): boolean => {
  const own = useShownSqlTab(({ lastQueryId }) => lastQueryId ?? '')
  const isWaiting = useWorkbenchStore(({ sessions, sqlTabs }) => {
    const session = sessions.find(({ waiting }) => waiting.includes(own))
    return sqlTabs.some(
      ({ running, lastQueryId, lastQueryConnectionId }) =>
        running && lastQueryId !== own && lastQueryConnectionId === session?.connectionId,
    )
  })
  // An interval first fires after its delay, so the sessions are read one second after mounting
  // and each second from then on. Unmounting ends the timer; without that it would go on after the
  // run.
  useEffect(() => {
    const timer = setInterval(() => void readSessions(useWorkbenchStore.setState), 1000)
    return () => clearInterval(timer)
  }, [])
  return isWaiting
}

const Running = () => (
  <div role="status" className="flex h-full items-center justify-center gap-2.5 text-secondary">
    <Spinner className="size-4 text-accent" />
    {useIsWaiting() ? 'Waiting for another tab…' : 'Executing query…'}
  </div>
)

/**
 * Reads the store when called, not when drawn, so it runs the tab that is in view at that moment.
 */
const runShownSqlTab = () => {
  const state = useWorkbenchStore.getState()
  void state.runSqlInTab(shownSqlTab(state).id)
}

const Success = ({
  changed,
  isPending,
}: {
  /**
   * Zero is a count too, and just undefined leaves the sentence out: 0 gives "Affected rows: 0."
   * and 3 while pending gives "Affected rows: 3, not committed yet when this ran."
   */
  changed?: number | undefined
  isPending?: boolean | undefined
}) => (
  <p role="status" className="flex items-center gap-2 rounded-lg border border-mint-fg/20 bg-mint px-3 py-2">
    <CircleCheck className="size-4 text-mint-fg" />
    Statement completed successfully.
    {changed !== undefined &&
      ` Affected rows: ${changed}${changed && isPending ? ', not committed yet when this ran' : ''}.`}
  </p>
)

interface ResultsBodyProps {
  outcome: Outcome
  showMessagesTab: boolean
}

/** Everything a run can bring but rows. */
export const ResultsBody = ({ outcome, showMessagesTab }: ResultsBodyProps) => {
  const { running, error, result, resultSet } = outcome
  const connectionId = useWorkbenchStore((state) => shownSqlTab(state).connectionId)
  if (running) return <Running />
  // The error can carry more than the fixed words. They become the title, and the trimmed rest
  // becomes the text below it.
  if (error?.startsWith(QUERY_CANCELLED)) {
    return (
      <EmptyState icon={CircleStop} title={QUERY_CANCELLED}>
        {error.slice(QUERY_CANCELLED.length).trim()}
      </EmptyState>
    )
  }
  // No error and no result set: there is nothing to report unless the messages are chosen, in
  // which case the code goes on to list them.
  if (error === null && !showMessagesTab && !resultSet) {
    return (
      <EmptyState
        icon={Play}
        title={`Press Run (${shortcutText('CmdOrCtrl+Enter')}) to execute SQL and view results here.`}
      />
    )
  }
  // The messages are listed in each case from here on: below an error, below the success note, or
  // alone when they are chosen and nothing failed.
  return (
    <div className="flex flex-col gap-3 p-3">
      {error === null ? (
        !showMessagesTab && <Success changed={resultSet?.affectedRows} isPending={result?.isUncommitted} />
      ) : isSandboxClosed(connectionId, error) ? (
        <ClosedSandbox connectionId={connectionId} onOpened={runShownSqlTab} />
      ) : (
        <ErrorPanel error={error} />
      )}
      <Messages messages={result?.messages ?? []} />
    </div>
  )
}
