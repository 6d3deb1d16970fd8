import { useWorkbenchStore } from '@/frontend/state/workbench/workbenchStore'
import { DatabaseOverviewView } from './overview/DatabaseOverviewView'
import { RoutinePage } from './RoutinePage'
import { TablePage } from './table/TablePage'

/** The selected object of the connection, or else the whole database. */
export const ObjectInspectorView = () => {
  const routine = useWorkbenchStore((state) => state.selectedRoutine)
  const table = useWorkbenchStore((state) => state.selectedTable)
  if (routine) return <RoutinePage routine={routine} />
  return table ? <TablePage table={table} /> : <DatabaseOverviewView />
}
