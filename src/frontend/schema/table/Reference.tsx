import { useWorkbenchStore } from '@/frontend/state/workbench/workbenchStore'
import { Truncate } from '@/frontend/ui/Truncate'
import type { ForeignKeyTarget } from '@/shared/data/schemaCatalog'
import { lookupCatalogTable } from '@/shared/sql/completion/catalogIndex'

interface ReferenceProps {
  to: ForeignKeyTarget
  arrow?: boolean
}

/** Where a foreign key leads; a press goes there. */
export const Reference = ({ to, arrow }: ReferenceProps) => {
  const catalog = useWorkbenchStore((state) => state.catalog)
  // Sources spell a reference otherwise than its table at times, and may leave out the schema.
  const target = lookupCatalogTable(catalog ?? undefined, to.table, to.schema)
  const selectTable = useWorkbenchStore((state) => state.selectTable)
  const name = `${to.schema && `${to.schema}.`}${to.table}(${to.column})`
  const text = (
    <Truncate className="font-mono text-sm">
      {arrow && <span className="font-sans">→ </span>}
      {name}
    </Truncate>
  )
  if (!target) return text
  return (
    <button
      type="button"
      onClick={() => selectTable(target)}
      className="block max-w-full rounded-sm text-accent decoration-accent/40 underline-offset-3 hover:underline"
    >
      {text}
    </button>
  )
}
