import { Search } from 'lucide-react'
import { useRef } from 'react'
import { FilterBox } from '@/frontend/grids/FilterBox'
import { RowLimitIndicator } from '@/frontend/grids/RowLimitIndicator'
import { SubViewSwitch } from '@/frontend/schema/SubViewSwitch'
import { useShortcut } from '@/frontend/shell/menu/useShortcut'
import { useWorkbenchStore } from '@/frontend/state/workbench/workbenchStore'
import { Toolbar } from '@/frontend/ui/Toolbar'
import { Truncate } from '@/frontend/ui/Truncate'
import type { TablePage } from './useTablePage'

export const TableToolbar = ({ page }: { page: TablePage }) => {
  const { table, result, places, total, truncated, limit, filter, loading } = page
  const setGridLimit = useWorkbenchStore((state) => state.setGridLimit)
  const setGridFilter = useWorkbenchStore((state) => state.setGridFilter)
  const filterBox = useRef<HTMLInputElement>(null)
  useShortcut('CmdOrCtrl+F', () => filterBox.current?.select())
  return (
    <Toolbar aria-label="Table data" wraps className="gap-2.5 pl-3.5">
      <h1 className="min-w-0 font-semibold text-lg">
        <Truncate>{table?.fullName ?? 'Data Grid'}</Truncate>
      </h1>
      {table && <SubViewSwitch tableFullName={table.fullName} shown="data" />}
      {result && !loading && (
        <RowLimitIndicator
          rowCount={places.count}
          totalRowCount={total}
          truncated={truncated}
          executionTimeMs={result.executionTimeMs}
          activeLimit={limit}
          onSelectLimit={setGridLimit}
        />
      )}
      <FilterBox
        ref={filterBox}
        label="Filter in results"
        placeholder="Filter in results…"
        clearLabel="Clear filter"
        icon={Search}
        value={filter}
        onChange={setGridFilter}
        className="ml-auto w-52"
      />
    </Toolbar>
  )
}
