import { type DragEvent, useState } from 'react'
import { isLeaving, SAVED_QUERY_DRAG_TYPE, TABLE_DRAG_TYPE } from '@/frontend/common/dragData'
import { useWorkbenchStore } from '@/frontend/state/workbench/workbenchStore'
import { findDroppedSource } from './source/findDroppedSource'
import { openSource } from './source/openSource'

const isSource = ({ dataTransfer: { types } }: DragEvent): boolean =>
  types.includes(TABLE_DRAG_TYPE) || types.includes(SAVED_QUERY_DRAG_TYPE)

/** A table or a saved query from the explorer becomes the source, wherever on the studio it is dropped. */
export const useSourceDrop = () => {
  const [tableDropHighlight, setTableDropHighlight] = useState(false)
  return {
    tableDropHighlight,
    dropTarget: {
      onDragOver: (event: DragEvent) => {
        if (!isSource(event)) return
        event.preventDefault()
        event.dataTransfer.dropEffect = 'copy'
        setTableDropHighlight(true)
      },
      onDragLeave: (event: DragEvent) => isLeaving(event) && setTableDropHighlight(false),
      onDrop: (event: DragEvent) => {
        if (!isSource(event)) return
        event.preventDefault()
        setTableDropHighlight(false)
        // The explorer shows the active connection, also beside an insight of a sandbox.
        const { activeConnectionId: connectionId, catalog, savedQueries } = useWorkbenchStore.getState()
        const source = findDroppedSource(event.dataTransfer, { catalog, savedQueries })
        if (source) openSource(source, { connectionId, dialect: catalog?.dialect })
      },
    },
  }
}
