import { useExplorerStore } from '@/frontend/explorer/explorerStore'
import { useInsightsStore } from '@/frontend/insights/insightsStore'
import { useLibraryStore } from '@/frontend/library/libraryStore'
import type { LibraryStoreState, PromotedItemKey } from '@/frontend/library/libraryStoreState'
import { type ExplorerItem, getItemCategory, getItemId } from '@/frontend/state/items/explorerItem'
import type { WorkbenchState } from '@/frontend/state/workbench/workbenchState'
import { useWorkbenchStore } from '@/frontend/state/workbench/workbenchStore'
import { normalizeItemKeyMatch } from '@/shared/library/libraryItemKey'
import { getLastAccess } from './recencyHint'

/** Whether the workspace shows the item at the moment. */
const isShown = (item: ExplorerItem, workbench: WorkbenchState, activeInsightId: string | null): boolean => {
  const { activeView, activeWorksheetId, selectedTable, selectedRoutine } = workbench
  switch (item.kind) {
    case 'insight':
      return activeView === 'insights' && activeInsightId === item.insight.id
    case 'worksheet':
      return activeView === 'worksheet' && activeWorksheetId === item.worksheet.id
    case 'table':
    case 'view':
      return selectedTable?.fullName === getItemId(item)
    case 'procedure':
    case 'function':
    case 'trigger':
      return selectedRoutine === item.routine
    default:
      return false
  }
}

const isLoading = (item: ExplorerItem, { gridLoading, gridTable }: WorkbenchState): boolean =>
  gridLoading && (item.kind === 'table' || item.kind === 'view') && gridTable?.fullName === getItemId(item)

const isPromoted = (
  item: ExplorerItem,
  promoted: PromotedItemKey | null,
  connectionId: string | null,
): boolean => {
  const category = getItemCategory(item)
  return (
    promoted !== null &&
    category !== null &&
    promoted.connectionId === connectionId &&
    promoted.category === category &&
    normalizeItemKeyMatch(category, promoted.itemKey) === normalizeItemKeyMatch(category, getItemId(item))
  )
}

const findGroup = (library: LibraryStoreState, connectionId: string | null, item: ExplorerItem) => {
  const assignment = library.assignmentsByConnection[connectionId ?? '']?.find(
    ({ category, itemKey }) => itemKey === getItemId(item) && category === getItemCategory(item),
  )
  return library.groupsByConnection[connectionId ?? '']?.find(({ id }) => id === assignment?.groupId)
}

/** What a row shows of the world around its item. */
export const useItemState = (item: ExplorerItem, key: string) => {
  const activeInsightId = useInsightsStore((state) => state.activeInsightId)
  const connectionId = useWorkbenchStore((state) => state.activeConnectionId)
  return {
    isShown: useWorkbenchStore((state) => isShown(item, state, activeInsightId)),
    isLoading: useWorkbenchStore((state) => isLoading(item, state)),
    isSelected: useExplorerStore((state) => state.selectedItemKey === key),
    isPromoted: useLibraryStore((state) => isPromoted(item, state.lastPromotedKey, connectionId)),
    group: useLibraryStore((state) => findGroup(state, connectionId, item)),
    lastAccess: useLibraryStore((state) => getLastAccess(state, connectionId, item)),
  }
}
