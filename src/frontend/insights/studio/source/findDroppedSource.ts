/*
 * Turns a drop into a studio source: a saved query if one matches, else a table or view, else
 * undefined.
 */
import { readDragData, SAVED_QUERY_DRAG_TYPE, TABLE_DRAG_TYPE } from '@/frontend/common/dragData'
import type { SchemaCatalog } from '@/shared/data/schemaCatalog'
import type { SavedQuery } from '@/shared/queries/savedQuery'
import type { StudioSource } from './studioSource'

type Dragged = Pick<DataTransfer, 'getData'>

interface Offered {
  savedQueries: SavedQuery[]
  catalog: SchemaCatalog | null
}

/** Finds what was dragged from the explorer. Names aren't unique, so they count only as a last resort. */
export const findDroppedSource = (
  dragged: Dragged,
  { savedQueries, catalog }: Offered,
): StudioSource | undefined => {
  const { id, name } = readDragData(dragged, SAVED_QUERY_DRAG_TYPE)
  // The whole list is searched by id before any name counts; a single pass testing both could stop
  // at an earlier namesake.
  const query =
    savedQueries.find((query) => query.id === id) ?? savedQueries.find((query) => query.name === name)
  if (query) return { kind: 'savedQuery', query }

  const named = readDragData(dragged, TABLE_DRAG_TYPE)
  // Without a catalog the list is empty. Tables precede views, so a table wins a shared name.
  const tables = [...(catalog?.tables ?? []), ...(catalog?.views ?? [])]
  const table =
    tables.find(({ fullName }) => fullName === named.fullName) ??
    tables.find(({ name }) => name === named.name)
  return table && { kind: 'table', table }
}
