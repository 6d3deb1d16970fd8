/*
 * Lists the latest queries of the active connection, each with its duration, row count and age.
 * Opening one puts its SQL into a new tab and doesn't run it here. Without queries the section
 * shows an invitation instead, with shortcuts to preview a table or ask the assistant.
 */
import { Clock, History, Sparkles, Table2 } from 'lucide-react'
import { useMemo } from 'react'
import { useMinute } from '@/frontend/common/useMinute'
import { useCapabilities } from '@/frontend/roles/roleStore'
import { loadRecentQueries, type RecentQueryEntry } from '@/frontend/state/recentQueries'
import { useWorkbenchStore } from '@/frontend/state/workbench/workbenchStore'
import { Button } from '@/frontend/ui/Button'
import type { DatabaseOverviewStats } from './computeDatabaseOverviewStats'
import { formatRelativeTime, onOneLine } from './formatFigures'
import { FigurePill, OverviewList, OverviewRow, OverviewSection } from './OverviewSection'

/**
 * The list is cut to its first entries, so it relies on the loader's order.
 */
const SHOWN_QUERIES = 5

const useRecentQueries = (): RecentQueryEntry[] => {
  const connectionId = useWorkbenchStore((state) => state.activeConnectionId)
  // The queries are loaded by a plain call that React can't observe. This number is what makes the
  // memo load them again; without it the list would stay as it was until the connection changes.
  const version = useWorkbenchStore((state) => state.recentQueriesVersion)
  // biome-ignore lint/correctness/useExhaustiveDependencies: a new version means that a query ran
  return useMemo(
    () => (connectionId ? loadRecentQueries(connectionId).slice(0, SHOWN_QUERIES) : []),
    [connectionId, version],
  )
}

interface RecentQueriesSectionProps {
  databaseName: string
  stats: DatabaseOverviewStats
}

export const RecentQueriesSection = ({ databaseName, stats }: RecentQueriesSectionProps) => {
  const queries = useRecentQueries()
  // One time for all rows, so their ages are measured from the same moment.
  const now = useMinute().getTime()
  const { showAiAssistant } = useCapabilities()
  const { openTableGrid, createSqlTab, setAiDrawerOpen } = useWorkbenchStore.getState()
  // Undefined in a database without tables; the preview button is then left out.
  const firstTable = stats.largestTables[0]?.table
  // Built on each render but shown only when the list is empty. If neither button applies, their
  // row is hidden, so it adds no gap below the text.
  const invitation = (
    <>
      <p>
        Queries you run on <strong className="font-semibold text-strong">{databaseName}</strong> will appear
        here for one-click replay.
      </p>
      <div className="flex max-w-full flex-wrap justify-center gap-1.5 empty:hidden">
        {firstTable && (
          <Button size="small" pill icon={Table2} onClick={() => void openTableGrid(firstTable)}>
            Preview {firstTable.name}
          </Button>
        )}
        {showAiAssistant && (
          <Button size="small" pill icon={Sparkles} onClick={() => setAiDrawerOpen(true)}>
            Ask AI to summarize this schema
          </Button>
        )}
      </div>
    </>
  )
  // A row shows its query on one line, while the new tab gets the SQL as it was saved, with its
  // line breaks.
  return (
    <OverviewSection icon={History} title="Recent Queries" note="Saved locally">
      <OverviewList empty={invitation}>
        {queries.map(({ id, sql, executionTimeMs, rowCount, executedAt }) => (
          <OverviewRow key={id} name={onOneLine(sql)} isCode onOpen={() => createSqlTab('Recent_Query', sql)}>
            <FigurePill>{`${executionTimeMs} ms · ${rowCount.toLocaleString()} rows`}</FigurePill>
            <span className="flex min-w-17 shrink-0 items-center justify-end gap-1 text-muted text-xs tabular-nums">
              <Clock className="size-3" />
              {formatRelativeTime(executedAt, now)}
            </span>
          </OverviewRow>
        ))}
      </OverviewList>
    </OverviewSection>
  )
}
