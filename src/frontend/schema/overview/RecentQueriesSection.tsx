import { Clock, History, Table2 } from 'lucide-react'
import { useMemo } from 'react'
import { useMinute } from '@/frontend/common/useMinute'
import { loadRecentQueries, type RecentQueryEntry } from '@/frontend/state/recentQueries'
import { useWorkbenchStore } from '@/frontend/state/workbench/workbenchStore'
import { Button } from '@/frontend/ui/Button'
import { Truncate } from '@/frontend/ui/Truncate'
import type { CatalogTable } from '@/shared/data/schemaCatalog'
import { formatRelativeTime } from './formatFigures'
import { OverviewSection } from './OverviewSection'

const SHOWN_QUERIES = 5

const useRecentQueries = (): RecentQueryEntry[] => {
  const connectionId = useWorkbenchStore((state) => state.activeConnectionId)
  const version = useWorkbenchStore((state) => state.recentQueriesVersion)
  // biome-ignore lint/correctness/useExhaustiveDependencies: a new version means that a query ran
  return useMemo(
    () => (connectionId ? loadRecentQueries(connectionId).slice(0, SHOWN_QUERIES) : []),
    [connectionId, version],
  )
}

interface QueryRowProps {
  query: RecentQueryEntry
  now: number
}

const QueryRow = ({ query, now }: QueryRowProps) => {
  const { sql, executionTimeMs, rowCount, executedAt } = query
  const createSqlTab = useWorkbenchStore((state) => state.createSqlTab)
  return (
    <li>
      <button
        type="button"
        title={sql}
        onClick={() => createSqlTab('Recent_Query', sql)}
        className="w-full px-3.5 py-2 text-left transition-colors -outline-offset-2 hover:bg-hover"
      >
        <span className="block truncate font-mono text-sm">{sql.replace(/\s+/g, ' ')}</span>
        <span className="mt-0.5 flex items-center gap-3 text-muted text-xs tabular-nums">
          <span>{`${executionTimeMs} ms · ${rowCount.toLocaleString()} rows`}</span>
          <span className="flex items-center gap-1">
            <Clock className="size-3" />
            {formatRelativeTime(executedAt, now)}
          </span>
        </span>
      </button>
    </li>
  )
}

interface RecentQueriesSectionProps {
  databaseName: string
  /** To begin with, as long as nothing ran. */
  firstTable: CatalogTable | undefined
}

export const RecentQueriesSection = ({ databaseName, firstTable }: RecentQueriesSectionProps) => {
  const queries = useRecentQueries()
  const now = useMinute().getTime()
  const openTableGrid = useWorkbenchStore((state) => state.openTableGrid)
  return (
    <OverviewSection icon={History} title="Recent Queries" note="Saved locally">
      {queries.length > 0 ? (
        <ul className="divide-y divide-line">
          {queries.map((query) => (
            <QueryRow key={query.id} query={query} now={now} />
          ))}
        </ul>
      ) : (
        <div className="grid justify-items-start gap-3 px-3.5 py-3.5">
          <p className="text-pretty text-secondary [overflow-wrap:anywhere]">
            Queries you run on <strong className="font-semibold text-strong">{databaseName}</strong> will
            appear here for one-click replay.
          </p>
          {firstTable && (
            <Button size="small" icon={Table2} onClick={() => void openTableGrid(firstTable)}>
              <Truncate>Preview {firstTable.name}</Truncate>
            </Button>
          )}
        </div>
      )}
    </OverviewSection>
  )
}
