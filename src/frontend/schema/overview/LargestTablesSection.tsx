/*
 * Lists the tables that the figures rank as largest, each with a bar for its relative size. A
 * row's name selects the table, while its button opens the table's rows in a grid. Without row
 * estimates the section is titled as a ranking by columns.
 */
import { Table2 } from 'lucide-react'
import { useWorkbenchStore } from '@/frontend/state/workbench/workbenchStore'
import { Button } from '@/frontend/ui/Button'
import { Truncate } from '@/frontend/ui/Truncate'
import type { DatabaseOverviewStats } from './computeDatabaseOverviewStats'
import { formatCompactNumber } from './formatFigures'
import { OverviewSection } from './OverviewSection'
import type { LargestTableEntry } from './rankLargestTables'

/**
 * The ratio sets the width of the bar in whole percent: 0.426 becomes 43%. It is expected between
 * 0 and 1; what goes beyond the track is clipped.
 */
const TableRow = ({ table, rows, ratio }: LargestTableEntry) => {
  // Read once without subscribing, since only actions are taken from the store and a row needn't
  // render again when its state changes.
  const { selectTable, openTableGrid } = useWorkbenchStore.getState()
  // Stands below the row count. When the count is null, meaning unknown, it takes the main line as
  // well; a count of 0 is still shown as rows.
  const columns = `${table.columns.length} cols`
  return (
    <li className="relative flex items-center gap-4 px-3.5 py-2 transition-colors hover:bg-hover">
      <div className="min-w-0 flex-1">
        <button
          type="button"
          onClick={() => selectTable(table, false)}
          className="block max-w-full cover text-left after:-outline-offset-2"
        >
          <Truncate className="font-medium">{table.fullName}</Truncate>
        </button>
        <div className="mt-1 mb-0.5 h-1 overflow-hidden rounded-full bg-track">
          <div className="h-full rounded-full bg-accent" style={{ width: `${Math.round(ratio * 100)}%` }} />
        </div>
      </div>
      <div className="w-20 text-right tabular-nums">
        <div className="font-semibold">{rows === null ? columns : `${formatCompactNumber(rows)} rows`}</div>
        <div className="text-muted text-xs">{columns}</div>
      </div>
      <Button
        size="small"
        aria-label={`Open the top 5,000 rows of ${table.fullName}`}
        onClick={() => void openTableGrid(table)}
      >
        Top 5,000
      </Button>
    </li>
  )
}

export const LargestTablesSection = ({ stats }: { stats: DatabaseOverviewStats }) => {
  // The list holds only the top entries, so the note sets its length against the full count, as in
  // "Top 8 of 40".
  const { largestTables, tableCount, hasRowEstimates } = stats
  return (
    <OverviewSection
      icon={Table2}
      title={hasRowEstimates ? 'Largest Tables' : 'Tables by Columns'}
      note={`Top ${largestTables.length} of ${tableCount}`}
    >
      {largestTables.length > 0 ? (
        <ul className="divide-y divide-line">
          {largestTables.map((entry) => (
            <TableRow key={entry.table.fullName} {...entry} />
          ))}
        </ul>
      ) : (
        <p className="px-3.5 py-6 text-center text-muted">No tables found in this database.</p>
      )}
    </OverviewSection>
  )
}
