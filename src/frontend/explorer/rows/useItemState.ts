/*
 * Collects what a row shows about its item from the explorer, insights, library and workbench
 * stores. Each value has its own selector that returns a plain value or an object already in the
 * store, so a change elsewhere in a store gives the row no new value. The item is matched by its
 * id, and in the library's data by category and connection too.
 */
import { useExplorerStore } from '@/frontend/explorer/explorerStore'
import { useInsightsStore } from '@/frontend/insights/insightsStore'
import { useLibraryStore } from '@/frontend/library/libraryStore'
import type { LibraryStoreState, PromotedItemKey } from '@/frontend/library/libraryStoreState'
import { type ExplorerItem, getItemCategory, getItemId } from '@/frontend/state/items/explorerItem'
import { isItemShown } from '@/frontend/state/items/isItemShown'
import type { WorkbenchState } from '@/frontend/state/workbench/workbenchState'
import { useWorkbenchStore } from '@/frontend/state/workbench/workbenchStore'
import { getLastAccess } from './recencyHint'

/**
 * The grid's table is compared by full name with the item's id, and only for tables and views, so
 * an equal id of another kind doesn't show as loading.
 */
const isLoading = (item: ExplorerItem, { gridLoading, gridTable }: WorkbenchState): boolean =>
  gridLoading && (item.kind === 'table' || item.kind === 'view') && gridTable?.fullName === getItemId(item)

/**
 * When nothing is promoted, the first comparison sets undefined against a string or null. It
 * fails, and that keeps the next lines from reading fields of null; it has to stay first.
 */
const isPromotedItem = (
  item: ExplorerItem,
  promoted: PromotedItemKey | null,
  connectionId: string | null,
): boolean =>
  promoted?.connectionId === connectionId &&
  promoted.category === getItemCategory(item) &&
  promoted.itemKey === getItemId(item)

/**
 * Takes two steps: the assignment links the item to a group id, and that id finds the group.
 * Without a connection, both lookups use the empty string as their key.
 */
const findGroup = (library: LibraryStoreState, connectionId: string | null, item: ExplorerItem) => {
  const assignment = library.assignmentsByConnection[connectionId ?? '']?.find(
    ({ category, itemKey }) => itemKey === getItemId(item) && category === getItemCategory(item),
  )
  return library.groupsByConnection[connectionId ?? '']?.find(({ id }) => id === assignment?.groupId)
}

/** What a row shows besides the item itself. */
export const useItemState = (item: ExplorerItem, key: string) => {
  // Read here, ahead of the returned object, because the workbench selector for isShown needs it
  // and can't see the insights store.
  const activeInsightId = useInsightsStore((state) => state.activeInsightId)
  const connectionId = useWorkbenchStore((state) => state.activeConnectionId)
  return {
    isShown: useWorkbenchStore((state) => isItemShown(item, state, activeInsightId)),
    isLoading: useWorkbenchStore((state) => isLoading(item, state)),
    isSelected: useExplorerStore((state) => state.selectedItemKey === key),
    isPromoted: useLibraryStore((state) => isPromotedItem(item, state.lastPromotedKey, connectionId)),
    group: useLibraryStore((state) => findGroup(state, connectionId, item)),
    lastAccess: useLibraryStore((state) => getLastAccess(state, connectionId, item)),
  }
}
