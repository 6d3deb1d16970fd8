import { useDeferredValue, useMemo } from 'react'
import { useShallow } from 'zustand/react/shallow'
import { shownRows } from '@/frontend/grids/shownRows'
import { useWorkbenchStore } from '@/frontend/state/workbench/workbenchStore'
import type { RowValues } from '@/shared/data/cellValue'
import type { ResultColumn } from '@/shared/data/queryResult'
import { tableColumns } from './tableColumns'

const NO_ROWS: RowValues[] = []
const NO_COLUMNS: ResultColumn[] = []

/** The page of the open table: the server sorts and cuts it, the filter picks among its rows. */
export const useTablePage = () => {
  const state = useWorkbenchStore(
    useShallow((all) => ({
      table: all.gridTable ?? all.selectedTable,
      result: all.gridResult,
      limit: all.gridLimit,
      page: all.gridPage,
      sortBy: all.gridSort,
      filter: all.gridFilter,
      loading: all.gridLoading,
      error: all.gridError,
    })),
  )
  const { table, result } = state
  const resultSet = result?.resultSets[0]
  const rows = resultSet?.rows ?? NO_ROWS
  const loadedColumns = resultSet?.columns ?? NO_COLUMNS
  const columns = useMemo(() => tableColumns(loadedColumns, table), [loadedColumns, table])

  const filter = useDeferredValue(state.filter)
  const places = useMemo(() => {
    const visibleColumnNames = columns.map(({ name }) => name)
    return shownRows(rows, { sorting: [], columnFilters: [], globalFilter: filter, visibleColumnNames })
  }, [rows, columns, filter])

  const truncated = resultSet?.truncated ?? false
  const total = resultSet?.totalRowCountEstimate ?? table?.rowCountEstimate ?? rows.length
  return {
    ...state,
    /** False after a failed load, and after a first load that was cancelled. */
    isLoaded: result !== null && state.error === null,
    columns,
    rows,
    places,
    truncated,
    total,
    /** Nobody has counted the rows: `total` only tells that others follow. */
    isUncounted: truncated && total > (table?.rowCountEstimate ?? 0),
  }
}

export type TablePage = ReturnType<typeof useTablePage>
