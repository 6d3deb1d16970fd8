/*
 * Shows the items that match a filter text as one flat list, or a message with a button that
 * clears the filter when nothing matches. Below either of them, a second button carries the same
 * text over to a library tab, in a category picked from the matches.
 */
import { LayoutGrid } from 'lucide-react'
import { useMemo } from 'react'
import { useWorkbenchStore } from '@/frontend/state/workbench/workbenchStore'
import { Button } from '@/frontend/ui/Button'
import { Truncate } from '@/frontend/ui/Truncate'
import { setFilter } from './explorerStore'
import { pickBestSearchLibraryCategory } from './items/filterItems'
import { useMatches } from './items/useMatches'
import { ExplorerList } from './rows/ExplorerList'
import { itemRow } from './rows/explorerRow'

/** What the filter found, in one flat list. */
export const ExplorerMatches = ({ text }: { text: string }) => {
  const matches = useMatches(text)
  // The text is a dependency besides the matches because it goes into the rows as their query. The
  // badge is asked for since a flat list has no section headings to tell the kinds apart.
  const rows = useMemo(
    () => matches.map((item) => itemRow(item, { showTypeBadge: true, query: text })),
    [matches, text],
  )
  return (
    <>
      {rows.length > 0 ? (
        <ExplorerList rows={rows} label="Matches" />
      ) : (
        <div className="min-h-0 flex-1 overflow-y-auto px-3 py-6 text-center">
          <p className="wrap-anywhere text-muted">No objects match “{text}”</p>
          <Button variant="quiet" size="small" className="mt-2 text-accent" onClick={() => setFilter('')}>
            Clear filter
          </Button>
        </div>
      )}
      <Button
        variant="quiet"
        icon={LayoutGrid}
        className="w-full"
        aria-label={`Search “${text}” in Library`}
        onClick={() =>
          useWorkbenchStore
            .getState()
            .openLibraryTab(pickBestSearchLibraryCategory(matches), { initialSearch: text })
        }
      >
        <span className="flex">
          Search “<Truncate>{text}</Truncate>” in Library
        </span>
      </Button>
    </>
  )
}
