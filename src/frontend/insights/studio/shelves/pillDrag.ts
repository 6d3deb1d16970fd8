/*
 * Carries a pill between shelves in the browser's drag data, under a MIME type of its own. While
 * the drag hovers, only that type can be tested; the payload is readable on drop.
 */
import type { DragEvent } from 'react'
import { readDragData } from '@/frontend/common/dragData'
import type { ShelfItem } from '@/shared/insights/shelfItem'
import { isShelfId } from './shelfBindings'
import type { PillPlace } from './shelfGestures'

const INSIGHT_SHELF_PILL_DRAG_MIME = 'application/x-ombrith-shelf-pill'

export const dragPill = ({ dataTransfer }: DragEvent, place: PillPlace, item: ShelfItem): void => {
  dataTransfer.effectAllowed = 'move'
  dataTransfer.setData(INSIGHT_SHELF_PILL_DRAG_MIME, JSON.stringify({ ...place, item }))
}

export const isPillDrag = ({ dataTransfer }: DragEvent): boolean =>
  dataTransfer.types.includes(INSIGHT_SHELF_PILL_DRAG_MIME)

export const readDroppedPill = ({ dataTransfer }: DragEvent): PillPlace | undefined => {
  const { sourceShelf, sourceIndex } = readDragData(dataTransfer, INSIGHT_SHELF_PILL_DRAG_MIME)
  // Parsed drag data can have any shape, so both members are checked. The range of the index is
  // not: `movePill` ignores an index without an item.
  return isShelfId(sourceShelf) && typeof sourceIndex === 'number' ? { sourceShelf, sourceIndex } : undefined
}
