/*
 * Keeps a toast in step with the store's record of the last deleted group. It opens when a record
 * for this connection appears, and closes when the record changes or the component unmounts.
 */
import { useEffect } from 'react'
import { useLibraryStore } from '@/frontend/library/libraryStore'
import { toast, useToasts } from '@/frontend/ui/overlay/toast'
import { countOf } from '@/shared/counts'
import { restoreCustomGroup } from './groupCommands'

const UNTIL_THE_STORE_ENDS_IT_MS = 60_000

/** Offers to bring back the connection's last deleted group, for as long as the store keeps it. */
export const useUndoToast = (connectionId: string): void => {
  const deleted = useLibraryStore((state) => state.undoDeleteToast)
  useEffect(() => {
    // Also covers the case of no deletion, where the left side is undefined.
    if (deleted?.connectionId !== connectionId) return
    const { group, formerAssignments } = deleted
    const returned =
      formerAssignments.length > 0
        ? ` · ${countOf(formerAssignments.length, 'item')} returned to Ungrouped`
        : ''
    const id = toast.info(`Deleted group “${group.name}”${returned}`, {
      duration: UNTIL_THE_STORE_ENDS_IT_MS,
      action: { label: 'Undo', run: () => void restoreCustomGroup(group, formerAssignments) },
    })
    // When the toast goes away by itself or is closed by the user, the store's record goes too.
    const stopWatching = useToasts.subscribe((toasts) => {
      if (!toasts.some((shown) => shown.id === id)) useLibraryStore.getState().dismissUndoDeleteToast()
    })
    return () => {
      // Must come before the close: otherwise the watcher would see the toast vanish and dismiss
      // the store's record, which may already be that of a newer deletion.
      stopWatching()
      toast.close(id)
    }
  }, [deleted, connectionId])
}
