/*
 * Shows which rows of the table are in view, moves between its pages, hints at how to edit and
 * copies the selected row. The range and page count are derived from the page on each render, and
 * the buttons only ask the store for another page number, so the footer has no state of its own.
 */
import { Copy } from 'lucide-react'
import { useWorkbenchStore } from '@/frontend/state/workbench/workbenchStore'
import { Button } from '@/frontend/ui/Button'
import { Truncate } from '@/frontend/ui/Truncate'
import type { TableEditing } from './edits/useTableEditing'
import { pageRange } from './pageRange'
import type { TablePage } from './useTablePage'

interface TableFooterProps {
  page: TablePage
  editing: TableEditing
  /** Absent while no row is selected. */
  onCopyRow: (() => void) | undefined
}

/**
 * The order matters: an open edit mode wins over the general hint, but only if rows can be added.
 * A table that takes new rows but no cell edits gets the shorter text.
 */
const editingHint = ({ editMode, canAddRow, canEdit }: TableEditing) => {
  if (editMode && canAddRow) return 'Type in * row · Tab next · Enter inserts'
  if (canEdit) return 'Double-click cell to edit · + New Row to insert'
  return canAddRow ? '+ New Row to insert' : 'Read-only preview'
}

/**
 * Before the rows are loaded the range and the page count are left out and Next is disabled, as
 * there is no known last page to stop at. Prev needs just a page above 1 and no load under way.
 */
export const TableFooter = ({ page, editing, onCopyRow }: TableFooterProps) => {
  const { total, loading, isLoaded, rows } = page
  const setGridPage = useWorkbenchStore((state) => state.setGridPage)
  // The count of rows at hand is passed along with the page, and the result feeds both the range
  // text and the limit for Next.
  const { first, last, pageCount } = pageRange({ ...page, loaded: rows.length })
  return (
    <footer className="flex min-h-9 items-center gap-x-4 @max-md:flex-wrap whitespace-nowrap border-line border-t bg-subtle px-3.5 py-1 text-secondary text-sm tabular-nums">
      <span>
        {isLoaded
          ? `Showing ${first.toLocaleString()}–${last.toLocaleString()} of ${total.toLocaleString()} rows`
          : !loading && 'Not loaded'}
      </span>
      <span className="flex items-center gap-2">
        <Button size="small" disabled={page.page <= 1 || loading} onClick={() => setGridPage(page.page - 1)}>
          Prev
        </Button>
        <span className="@max-md:sr-only">
          Page {page.page}
          {isLoaded && ` of ${pageCount}`}
        </span>
        <Button
          size="small"
          disabled={!isLoaded || page.page >= pageCount || loading}
          onClick={() => setGridPage(page.page + 1)}
        >
          Next
        </Button>
      </span>
      <Truncate className="ml-auto text-muted @max-md:hidden">{editingHint(editing)}</Truncate>
      <Button
        size="small"
        variant="quiet"
        icon={Copy}
        iconWhen="cramped"
        disabled={!onCopyRow}
        onClick={onCopyRow}
        className="@max-md:ml-auto"
      >
        Copy Row
      </Button>
    </footer>
  )
}
