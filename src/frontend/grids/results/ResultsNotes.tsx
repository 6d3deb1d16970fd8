import { Check, X } from 'lucide-react'
import { IconButton } from '@/frontend/ui/IconButton'
import { Pill } from '@/frontend/ui/Pill'
import type { ResultsGridState } from './useResultsGrid'

interface ResultsNotesProps {
  grid: ResultsGridState
  /** The SQL has been rewritten, and its rows are not here yet. */
  isSqlAhead: boolean | undefined
  onRerun: (() => void) | undefined
  /** What was copied a moment ago. */
  copied: string | undefined
}

/** What there is to say of the rows on screen. */
export const ResultsNotes = ({ grid, isSqlAhead, onRerun, copied }: ResultsNotesProps) => (
  <>
    {grid.isFiltered && (
      <span className="inline-flex h-6 items-center rounded-full border border-hairline bg-surface pl-2.5 text-sm tabular-nums">
        {grid.places.count.toLocaleString()} / {grid.rows.length.toLocaleString()} shown
        <IconButton size="small" icon={X} label="Clear all filters" onClick={grid.handleClearAllFilters} />
      </span>
    )}
    {isSqlAhead && (
      <span
        title="SQL query updated with your sort/filter changes"
        className="inline-flex h-6 items-center gap-1.5 rounded-md bg-sky px-2 font-medium text-sky-fg text-sm"
      >
        SQL updated
        {onRerun && (
          <button
            type="button"
            title="Run the updated SQL query against the database"
            className="rounded-sm underline underline-offset-2"
            onClick={() => {
              grid.flushTransformNow()
              onRerun()
            }}
          >
            Re-run
          </button>
        )}
      </span>
    )}
    {/* Over its neighbours for a moment: nothing moves when it comes and goes. */}
    <span role="status" className="relative h-6 w-0">
      {copied && (
        <Pill tone="mint" icon={Check} className="absolute z-1 w-max max-w-none shadow-float">
          {copied}
        </Pill>
      )}
    </span>
  </>
)
