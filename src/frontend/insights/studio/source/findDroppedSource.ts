import { SAVED_QUERY_DRAG_TYPE, TABLE_DRAG_TYPE } from '@/frontend/common/dragData'
import type { SchemaCatalog } from '@/shared/data/schemaCatalog'
import { isRecord } from '@/shared/isRecord'
import type { SavedQuery } from '@/shared/queries/savedQuery'
import type { StudioSource } from './studioSource'

type Dragged = Pick<DataTransfer, 'getData'>

interface Offered {
  savedQueries: SavedQuery[]
  catalog: SchemaCatalog | null
}

const read = (dragged: Dragged, type: string): Record<string, unknown> => {
  try {
    const item: unknown = JSON.parse(dragged.getData(type))
    return isRecord(item) ? item : {}
  } catch {
    return {}
  }
}

/** What was dragged here from the explorer. Two things may share a name, so it counts only when nothing else does. */
export const findDroppedSource = (
  dragged: Dragged,
  { savedQueries, catalog }: Offered,
): StudioSource | undefined => {
  const { id, name } = read(dragged, SAVED_QUERY_DRAG_TYPE)
  const query =
    savedQueries.find((query) => query.id === id) ?? savedQueries.find((query) => query.name === name)
  if (query) return { kind: 'savedQuery', query }

  const named = read(dragged, TABLE_DRAG_TYPE)
  const tables = [...(catalog?.tables ?? []), ...(catalog?.views ?? [])]
  const table =
    tables.find(({ fullName }) => fullName === named.fullName) ??
    tables.find(({ name }) => name === named.name)
  return table && { kind: 'table', table }
}
