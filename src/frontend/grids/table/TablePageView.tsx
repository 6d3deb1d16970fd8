import { Table2 } from 'lucide-react'
import { useEffect, useState } from 'react'
import { copyLabelled } from '@/frontend/common/copyLabelled'
import type { DisplayedPosition } from '@/frontend/grids/body/rowPlaces'
import { useWorkbenchStore } from '@/frontend/state/workbench/workbenchStore'
import { Button } from '@/frontend/ui/Button'
import { Callout } from '@/frontend/ui/Callout'
import { EmptyState } from '@/frontend/ui/EmptyState'
import { Spinner } from '@/frontend/ui/Spinner'
import { TableFooter } from './TableFooter'
import { TableRows } from './TableRows'
import { TableToolbar } from './TableToolbar'
import { useTablePage } from './useTablePage'

const Loading = ({ what }: { what: string }) => {
  const cancelTableGridLoading = useWorkbenchStore((state) => state.cancelTableGridLoading)
  return (
    <div role="status" className="absolute inset-0 grid place-content-center justify-items-center gap-3">
      <span className="flex items-center gap-2.5 text-secondary">
        <Spinner className="size-4 text-accent" />
        Loading {what}…
      </span>
      <Button size="small" onClick={cancelTableGridLoading}>
        Cancel
      </Button>
    </div>
  )
}

/** What the user does here ends with the visit to the table, the filter too. */
export const TablePageView = () => {
  const page = useTablePage()
  const { table, rows, places, columns, loading, error } = page
  const [selected, setSelected] = useState<DisplayedPosition>()
  const { setGridFilter, setGridPage } = useWorkbenchStore.getState()
  useEffect(() => setGridFilter(''), [setGridFilter])
  const retry = () => void setGridPage(useWorkbenchStore.getState().gridPage)

  const selectedIndex = selected === undefined ? undefined : places.loadedIndexAt(selected)
  const selectedRow = selectedIndex === undefined ? undefined : rows[selectedIndex]
  const handleCopySelectedRow = () => copyLabelled(JSON.stringify(selectedRow, null, 2), 'row JSON')

  return (
    <div className="flex h-full flex-col">
      <TableToolbar page={page} />
      <div className="relative flex min-h-0 flex-1 flex-col">
        {loading && <Loading what={table?.fullName ?? 'rows'} />}
        {error !== null && !loading ? (
          <div className="overflow-auto p-3">
            <Callout
              kind="error"
              action={
                <Button size="small" onClick={retry}>
                  Retry
                </Button>
              }
            >
              <span className="whitespace-pre-wrap">{error}</span>
            </Callout>
          </div>
        ) : columns.length > 0 ? (
          <TableRows page={page} selected={selected} onSelect={setSelected} />
        ) : (
          !loading && <EmptyState icon={Table2} title="No data to display." />
        )}
      </div>
      <TableFooter page={page} onCopyRow={selectedRow && handleCopySelectedRow} />
    </div>
  )
}
