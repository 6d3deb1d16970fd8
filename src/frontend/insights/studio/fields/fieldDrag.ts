/*
 * Carries a picked field through a browser drag as JSON under a type of its own, from dragField at
 * the start to readDroppedField at the drop.
 */
import type { DragEvent } from 'react'
import { readDragData } from '@/frontend/common/dragData'
import { DATE_HIERARCHY_PARTS, type DatePart } from './dateParts'

const INSIGHT_FIELD_DRAG_MIME = 'application/ombrith-insight-field'

/** A whole field, or one part of a date. */
export interface PickedField {
  field: string
  dateBucket?: DatePart
}

export const dragField = ({ dataTransfer }: DragEvent, picked: PickedField): void => {
  dataTransfer.effectAllowed = 'copy'
  dataTransfer.setData(INSIGHT_FIELD_DRAG_MIME, JSON.stringify(picked))
}

/**
 * Checks only the type, because browsers withhold the data itself until the drop.
 */
export const isFieldDrag = ({ dataTransfer }: DragEvent): boolean =>
  dataTransfer.types.includes(INSIGHT_FIELD_DRAG_MIME)

export const readDroppedField = ({ dataTransfer }: DragEvent): PickedField | undefined => {
  const { field, dateBucket } = readDragData(dataTransfer, INSIGHT_FIELD_DRAG_MIME)
  if (typeof field !== 'string' || field === '') return undefined
  // An unknown bucket is dropped and the whole field remains.
  return { field, dateBucket: DATE_HIERARCHY_PARTS.find((part) => part === dateBucket) }
}
