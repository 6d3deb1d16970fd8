/*
 * Puts together the view of one table: toolbar, bars for staged edits and the draft, rows, footer
 * and write dialogs. The page comes from useTablePage, and the editing state is built on top of
 * it; both are handed down, so the parts agree on the same rows. The selection lives here because
 * the toolbar, the rows and the footer share it. Loading, paging and cancelling go through the
 * workbench store, whose changes come back with the next page.
 */
import { Copy, Table2 } from 'lucide-react'
import { useEffect, useState } from 'react'
import type { CellPlace } from '@/frontend/grids/body/cellAfterKey'
import { useWorkbenchStore } from '@/frontend/state/workbench/workbenchStore'
import { Button } from '@/frontend/ui/Button'
import { Callout } from '@/frontend/ui/Callout'
import { EmptyState } from '@/frontend/ui/EmptyState'
import { GivesWay } from '@/frontend/ui/GivesWay'
import { Spinner } from '@/frontend/ui/Spinner'
import { DraftBar } from './edits/DraftBar'
import { StagedEditsBar } from './edits/StagedEditsBar'
import { type EditMode, type TableEditing, useTableEditing } from './edits/useTableEditing'
import { WriteDialogs } from './edits/WriteDialogs'
import { pageRange } from './pageRange'
import { copyRow } from './rowMenu'
import { TableRows } from './TableRows'
import { TableToolbar } from './TableToolbar'
import { type TablePage, useTablePage } from './useTablePage'

interface TableFooterProps {
  page: TablePage
  editing: TableEditing
  /** Absent while no row is selected. */
  onCopyRow: (() => void) | undefined
}

/**
 * Checked from the most specific state down: edit mode with room for a new row, then editable
 * cells, then new rows alone, and read-only when none applies.
 */
const editingHint = ({ editMode, canAddRow, canEdit }: TableEditing) => {
  if (editMode && canAddRow) return 'Type in * row · Tab next · Enter inserts'
  if (canEdit) return 'Double-click cell to edit · + New Row to insert'
  return canAddRow ? '+ New Row to insert' : 'Read-only preview'
}

/**
 * Copying is disabled while onCopyRow is undefined. Next needs a loaded page, since the last page
 * is not known before.
 */
const TableFooter = ({ page, editing, onCopyRow }: TableFooterProps) => {
  const { total, isUncounted, loading, isLoaded, rows } = page
  const setGridPage = useWorkbenchStore((state) => state.setGridPage)
  const { first, last, pageCount } = pageRange({ ...page, loaded: rows.length })
  // Without a count the rows in view give a lower bound: if the last one is 200, the text ends in
  // "of more than 200 rows", and the page total is left out.
  const all = isUncounted ? `more than ${last.toLocaleString()}` : total.toLocaleString()
  return (
    <footer className="flex min-h-9 flex-wrap items-center gap-x-4 whitespace-nowrap border-line border-t bg-subtle px-3.5 py-1 text-secondary text-sm tabular-nums">
      <span>
        {isLoaded
          ? `Showing ${first.toLocaleString()}–${last.toLocaleString()} of ${all} rows`
          : !loading && 'Not loaded'}
      </span>
      <span className="flex items-center gap-2">
        <Button size="small" disabled={page.page <= 1 || loading} onClick={() => setGridPage(page.page - 1)}>
          Prev
        </Button>
        <span className="@max-md:sr-only">
          Page {page.page}
          {isLoaded && !isUncounted && ` of ${pageCount}`}
        </span>
        <Button
          size="small"
          disabled={!isLoaded || page.page >= pageCount || loading}
          onClick={() => setGridPage(page.page + 1)}
        >
          Next
        </Button>
      </span>
      <GivesWay className="flex-1 justify-end text-muted @max-md:hidden">{editingHint(editing)}</GivesWay>
      <Button
        size="small"
        variant="quiet"
        icon={Copy}
        iconWhen="tiny"
        disabled={!onCopyRow}
        onClick={onCopyRow}
        className="ml-auto"
      >
        Copy Row
      </Button>
    </footer>
  )
}

/**
 * Lies over the area of the rows without replacing it, so rows from before stay mounted underneath
 * while a new page loads.
 */
const Loading = ({ what }: { what: string }) => {
  const cancelTableGridLoading = useWorkbenchStore((state) => state.cancelTableGridLoading)
  return (
    <div role="status" className="absolute inset-0 grid place-content-center justify-items-center gap-3">
      <span className="flex items-center gap-2.5 px-6 text-secondary wrap-anywhere">
        <Spinner className="size-4 text-accent" />
        Loading {what}…
      </span>
      <Button size="small" onClick={cancelTableGridLoading}>
        Cancel
      </Button>
    </div>
  )
}

/** Selection and filter end with the visit to the table; what is typed into it stays. */
export const TablePageView = ({ mode }: { mode: EditMode }) => {
  // Has to come before useTableEditing, which takes the page.
  const page = useTablePage()
  const { table, rows, places, columns, loading, isLoaded, error } = page
  const editing = useTableEditing(page, mode)
  // Holds a place among the shown rows, not a row. It is cleared after a deletion, when the same
  // place could stand for another row.
  const [selected, setSelected] = useState<CellPlace>()
  // Read without subscribing, as these are just actions and no render depends on them.
  const { setGridFilter, openTableGrid } = useWorkbenchStore.getState()
  // Runs on mount, so a filter left from an earlier visit is emptied when this one begins.
  useEffect(() => setGridFilter(''), [setGridFilter])
  // Serves both Retry and Load Rows, and asks for the page the user was on instead of the first.
  // Without a table it does nothing.
  const load = () => table && void openTableGrid(table, undefined, page.page)

  // A sort or filter makes shown and loaded positions differ: if the filter leaves loaded rows 4
  // and 7, position 1 stands for index 7.
  const selectedIndex = selected && places.loadedIndexAt(selected.position)
  // Compared with undefined because index 0 is a valid row.
  const selectedRow = selectedIndex === undefined ? undefined : rows[selectedIndex]

  // An error is shown once loading has ended, so a retry hides the old message. Next come a table
  // not yet loaded, then the rows if there are columns, and last the empty state, which also waits
  // for loading to end. A loaded table without rows still has its columns, and so keeps its grid.
  return (
    <div className="@container flex h-full flex-col">
      <TableToolbar page={page} editing={editing} selectedRow={selectedRow} />
      <StagedEditsBar editing={editing} />
      <div className="relative flex min-h-0 flex-1 flex-col">
        {loading && <Loading what={table?.fullName ?? 'rows'} />}
        {error !== null && !loading ? (
          <div className="overflow-auto p-3">
            <Callout
              kind="error"
              action={
                <Button size="small" onClick={load}>
                  Retry
                </Button>
              }
            >
              <span className="whitespace-pre-wrap">{error}</span>
            </Callout>
          </div>
        ) : table && !isLoaded && !loading ? (
          <EmptyState icon={Table2} title="Not loaded" actions={<Button onClick={load}>Load Rows</Button>} />
        ) : columns.length > 0 ? (
          <TableRows page={page} editing={editing} selected={selected} onSelect={setSelected} />
        ) : (
          !loading && <EmptyState icon={Table2} title="No data to display." />
        )}
      </div>
      <DraftBar editing={editing} />
      <TableFooter
        page={page}
        editing={editing}
        onCopyRow={selectedRow && (() => copyRow(selectedRow, page))}
      />
      <WriteDialogs editing={editing} onDeleted={() => setSelected(undefined)} />
    </div>
  )
}
