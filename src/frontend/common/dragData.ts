import type { DragEvent } from 'react'
import { APP_BRANDING } from '@/shared/app/branding'
import type { CatalogTable } from '@/shared/data/schemaCatalog'
import { isRecord } from '@/shared/isRecord'
import type { SavedQuery } from '@/shared/queries/savedQuery'

/** What the explorer's rows hand to a canvas: `DraggedTable` and `DraggedSavedQuery` as JSON. */
export const TABLE_DRAG_TYPE = `application/${APP_BRANDING.storageNamespace}-table`
export const SAVED_QUERY_DRAG_TYPE = `application/${APP_BRANDING.storageNamespace}-saved-query`

type DraggedTable = Pick<CatalogTable, 'schema' | 'name' | 'fullName'>
type DraggedSavedQuery = Pick<SavedQuery, 'id' | 'name'>

const drag = ({ dataTransfer }: DragEvent, type: string, data: object) => {
  dataTransfer.effectAllowed = 'copy'
  dataTransfer.setData(type, JSON.stringify(data))
}

export const dragTable = (event: DragEvent, { schema, name, fullName }: DraggedTable): void =>
  drag(event, TABLE_DRAG_TYPE, { schema, name, fullName })

export const dragSavedQuery = (event: DragEvent, { id, name }: DraggedSavedQuery): void =>
  drag(event, SAVED_QUERY_DRAG_TYPE, { id, name })

/** What a drop carries under a type. Anything that can't be read is an empty record. */
export const readDragData = (
  dragged: Pick<DataTransfer, 'getData'>,
  type: string,
): Record<string, unknown> => {
  try {
    const data: unknown = JSON.parse(dragged.getData(type))
    return isRecord(data) ? data : {}
  } catch {
    return {}
  }
}

/** Whether a drag leaves an element altogether, and doesn't just pass from one of its children to another. */
export const isLeaving = ({ relatedTarget, currentTarget }: DragEvent): boolean =>
  !(relatedTarget instanceof Node && currentTarget.contains(relatedTarget))
