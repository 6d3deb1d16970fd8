/*
 * Shows one procedure, function or trigger: its kind picks the icon and the caption, and its
 * definition goes to both the copy button and a scrolling listing.
 */
import { Code, SquareFunction, Zap } from 'lucide-react'
import { CopyButton } from '@/frontend/common/CopyButton'
import { ObjectHeader } from '@/frontend/common/ObjectHeader'
import { SqlListing } from '@/frontend/schema/SqlListing'
import { type CatalogRoutine, getRoutineLabel } from '@/shared/data/schemaCatalog'
import { useInspectedSource } from './useInspectedSource'

/**
 * Indexed directly by the routine's kind, so a new kind needs an entry here before it can be
 * destructured below.
 */
const kinds = {
  procedure: { icon: Code, label: 'Procedure' },
  function: { icon: SquareFunction, label: 'Function' },
  trigger: { icon: Zap, label: 'Trigger' },
}

export const RoutinePage = ({ routine }: { routine: CatalogRoutine }) => {
  const { databaseName } = useInspectedSource()
  // A missing definition becomes an empty string: the copy button then gets empty text, while the
  // listing shows an SQL comment in its place.
  const { definition = '' } = routine
  const title = getRoutineLabel(routine)
  const { icon, label } = kinds[routine.kind]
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
