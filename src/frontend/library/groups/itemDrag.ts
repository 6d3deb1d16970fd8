import { type DragEvent, useState } from 'react'
import { isLeaving } from '@/frontend/common/dragData'
import type { LibrarySection } from '@/frontend/library/pipeline/sections'
import type { GroupScope } from '@/frontend/library/pipeline/useCategory'
import type { LibraryCategory } from '@/shared/library/libraryCategory'
import { handleAssignItemsToGroup } from './groupCommands'

const LIBRARY_DRAG_MIME = 'application/x-tessarel-library-items'

interface LibraryDragPayload {
  category: LibraryCategory
  itemKeys: string[]
}

/** The browser keeps a drag's data to itself until the drop, and targets have to answer before that. */
let activeLibraryDragPayload: LibraryDragPayload | undefined

export const writeLibraryDragPayload = ({ dataTransfer }: DragEvent, payload: LibraryDragPayload): void => {
  activeLibraryDragPayload = payload
  dataTransfer.setData(LIBRARY_DRAG_MIME, JSON.stringify(payload))
  dataTransfer.setData('text/plain', payload.itemKeys.join(', '))
  dataTransfer.effectAllowed = 'move'
}

export const endLibraryDrag = (): void => {
  activeLibraryDragPayload = undefined
}

/** A row that scrolled away never hears that its drag has ended, so the payload may be out of date. */
const readLibraryDragPayload = ({ dataTransfer }: DragEvent): LibraryDragPayload | undefined =>
  dataTransfer.types.includes(LIBRARY_DRAG_MIME) ? activeLibraryDragPayload : undefined

/** Makes an element stand for a section. Only the user's own groups and the ungrouped take items. */
export const useGroupDrop = (scope: GroupScope | undefined, section: LibrarySection | undefined) => {
  const [isOver, setOver] = useState(false)
  if (!scope || (section?.kind !== 'custom' && section?.kind !== 'ungrouped')) return { isOver: false }

  const accept = (event: DragEvent): string[] | undefined => {
    const payload = readLibraryDragPayload(event)
    if (payload?.category !== scope.category) return undefined
    event.preventDefault()
    event.dataTransfer.dropEffect = 'move'
    return payload.itemKeys
  }
  const hover = (event: DragEvent) => setOver(accept(event) !== undefined)
  return {
    isOver,
    dropProps: {
      onDragEnter: hover,
      onDragOver: hover,
      onDragLeave: (event: DragEvent) => {
        if (isLeaving(event)) setOver(false)
      },
      onDrop: (event: DragEvent) => {
        setOver(false)
        const itemKeys = accept(event)
        if (itemKeys)
          void handleAssignItemsToGroup(
            scope,
            itemKeys,
            section.kind === 'custom' ? section.group : undefined,
          )
      },
    },
  }
}
