import { readDragData, SAVED_QUERY_DRAG_TYPE, TABLE_DRAG_TYPE } from '@/frontend/common/dragData'
import type { SchemaCatalog } from '@/shared/data/schemaCatalog'
import type { SavedQuery } from '@/shared/queries/savedQuery'
import type { StudioSource } from './studioSource'

type Dragged = Pick<DataTransfer, 'getData'>

interface Offered {
  savedQueries: SavedQuery[]
  catalog: SchemaCatalog | null
}

/** What was dragged here from the explorer. Two things may share a name, so it counts only when nothing else does. */
export const findDroppedSource = (
  dragged: Dragged,
  { savedQueries, catalog }: Offered,
): StudioSource | undefined => {
  const { id, name } = readDragData(dragged, SAVED_QUERY_DRAG_TYPE)
  const query =
    savedQueries.find((query) => query.id === id) ?? savedQueries.find((query) => query.name === name)
  if (query) return { kind: 'savedQuery', query }

  const named = readDragData(dragged, TABLE_DRAG_TYPE)
  const tables = [...(catalog?.tables ?? []), ...(catalog?.views ?? [])]
  const table =
    tables.find(({ fullName }) => fullName === named.fullName) ??
    tables.find(({ name }) => name === named.name)
  return table && { kind: 'table', table }
}
