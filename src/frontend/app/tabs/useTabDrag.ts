/*
 * Lets tabs be reordered by drag and drop. The hook remembers the dragged tab and the one under
 * the pointer, and the handlers it returns for each tab read and change that shared state until a
 * drop or the end of the drag clears it.
 */
import { type DragEvent, useState } from 'react'
import type { WorkspaceTab } from '@/frontend/state/workbench/tabs/workspaceTab'
import { useWorkbenchStore } from '@/frontend/state/workbench/workbenchStore'

/** Tabs change places by being dragged onto one another. Returns the properties that each `Tab` needs. */
export const useTabDrag = () => {
  const reorder = useWorkbenchStore((state) => state.reorderWorkspaceTabs)
  const [dragged, setDragged] = useState<WorkspaceTab | null>(null)
  const [dragOverId, setDragOverId] = useState<string | null>(null)
  const end = () => {
    setDragged(null)
    setDragOverId(null)
  }
  return (tab: WorkspaceTab) => {
    /** Pinned tabs stay among themselves. */
    const takes = dragged && dragged.id !== tab.id && Boolean(dragged.isPinned) === Boolean(tab.isPinned)
    return {
      draggable: true,
      className: dragOverId === tab.id ? 'ring-1 ring-accent ring-inset rounded-t-md' : undefined,
      onDragStart: (event: DragEvent) => {
        event.dataTransfer.effectAllowed = 'move'
        setDragged(tab)
      },
      onDragOver: (event: DragEvent) => {
        // Without `preventDefault` the browser refuses the drop, which is how unsuitable tabs turn
        // it down.
        if (!takes) return
        event.preventDefault()
        event.dataTransfer.dropEffect = 'move'
        setDragOverId(tab.id)
      },
      // Clears the ring only if it is still this tab's, so a late leave can't wipe the next one's.
      onDragLeave: () => setDragOverId((id) => (id === tab.id ? null : id)),
      onDrop: (event: DragEvent) => {
        event.preventDefault()
        if (dragged && takes) reorder(dragged.id, tab.id)
        end()
      },
      onDragEnd: end,
    }
  }
}
