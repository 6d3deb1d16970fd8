/*
 * Chooses the page for what is selected in the workbench store: a routine gets a page with its
 * definition, a table gets the table page, and with neither the database overview is shown. The
 * routine page takes the routine from its caller and the database name from the inspected source,
 * then passes the definition on to the copy button and the listing.
 */
import { Code, SquareFunction, Zap } from 'lucide-react'
import { CopyButton } from '@/frontend/common/CopyButton'
import { ObjectHeader } from '@/frontend/common/ObjectHeader'
import { useWorkbenchStore } from '@/frontend/state/workbench/workbenchStore'
import { type CatalogRoutine, getRoutineLabel } from '@/shared/data/schemaCatalog'
import { DatabaseOverviewView } from './overview/DatabaseOverviewView'
import { SqlListing } from './SqlListing'
import { TablePage } from './table/TablePage'
import { useInspectedSource } from './useInspectedSource'

const kinds = {
  procedure: { icon: Code, label: 'Procedure' },
  function: { icon: SquareFunction, label: 'Function' },
  trigger: { icon: Zap, label: 'Trigger' },
}

const RoutinePage = ({ routine }: { routine: CatalogRoutine }) => {
  const { databaseName } = useInspectedSource()
  const { definition = '' } = routine
  const title = getRoutineLabel(routine)
  const { icon, label } = kinds[routine.kind]
  // The key remounts the listing when the title changes, so the scroll position of one routine is
  // not carried over to the next.
  return (
    <article aria-label={title} className="flex h-full flex-col">
      <ObjectHeader icon={icon} title={title} facts={[label, databaseName]}>
        <CopyButton text={definition} label="Copy Definition" what="DDL" />
      </ObjectHeader>
      <SqlListing
        key={title}
        label="Definition"
        sql={definition || '-- No definition returned by server'}
        className="flex-1 px-5 py-4"
      />
    </article>
  )
}

/** The selected object of the connection, or else the whole database. */
export const ObjectInspectorView = () => {
  const routine = useWorkbenchStore((state) => state.selectedRoutine)
  const table = useWorkbenchStore((state) => state.selectedTable)
  // A selected routine wins over a selected table when the store holds both.
  if (routine) return <RoutinePage routine={routine} />
  return table ? <TablePage table={table} /> : <DatabaseOverviewView />
}
