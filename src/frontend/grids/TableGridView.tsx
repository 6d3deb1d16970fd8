import { useWorkbenchStore } from '@/frontend/state/workbench/workbenchStore'
import { TablePageView } from './table/TablePageView'

/** The rows of the open table, a page at a time. */
export const TableGridView = () => {
  const shownTable = useWorkbenchStore(
    ({ gridTable, selectedTable }) => (gridTable ?? selectedTable)?.fullName,
  )
  return <TablePageView key={shownTable} />
}
