import { Table2 } from 'lucide-react'
import { useEffect, useState } from 'react'
import type { CellPlace } from '@/frontend/grids/body/cellAfterKey'
import { useWorkbenchStore } from '@/frontend/state/workbench/workbenchStore'
import { Button } from '@/frontend/ui/Button'
import { Callout } from '@/frontend/ui/Callout'
import { EmptyState } from '@/frontend/ui/EmptyState'
import { Spinner } from '@/frontend/ui/Spinner'
import { DraftBar } from './edits/DraftBar'
import { StagedEditsBar } from './edits/StagedEditsBar'
import { type EditMode, useTableEditing } from './edits/useTableEditing'
import { WriteDialogs } from './edits/WriteDialogs'
import { copyRow } from './rowMenu'
import { TableFooter } from './TableFooter'
import { TableRows } from './TableRows'
import { TableToolbar } from './TableToolbar'
import { useTablePage } from './useTablePage'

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
  const page = useTablePage()
  const { table, rows, places, columns, loading, isLoaded, error } = page
  const editing = useTableEditing(page, mode)
  const [selected, setSelected] = useState<CellPlace>()
  const { setGridFilter, openTableGrid } = useWorkbenchStore.getState()
  useEffect(() => setGridFilter(''), [setGridFilter])
  const load = () => table && void openTableGrid(table, undefined, page.page)

  const selectedIndex = selected && places.loadedIndexAt(selected.position)
  const selectedRow = selectedIndex === undefined ? undefined : rows[selectedIndex]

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
