/*
 * Offers the move of one item into a library group, as a submenu followed by its own separator.
 * Both come or go together, so callers can spread the result without a check.
 */
import { groupMenu, moveToGroup } from '@/frontend/library/groupMenu'
import { useLibraryStore } from '@/frontend/library/libraryStore'
import {
  type ExplorerItem,
  getItemCategory,
  getItemId,
  getItemLabel,
} from '@/frontend/state/items/explorerItem'
import { useWorkbenchStore } from '@/frontend/state/workbench/workbenchStore'
import type { MenuEntries } from '@/frontend/ui/overlay/menuEntry'

export const buildMoveToGroupEntries = (item: ExplorerItem): MenuEntries => {
  const { activeConnectionId: connectionId, openLibraryTab } = useWorkbenchStore.getState()
  const category = getItemCategory(item)
  // Groups belong to a connection and a category; an item lacking either cannot be moved.
  if (!connectionId || !category) return []
  const target = { connectionId, category, itemKeys: [getItemId(item)] }
  return [
    groupMenu({
      ...target,
      clickedKey: getItemId(item),
      needsGroupToLeave: true,
      newGroupLabel: '+ New Group…',
      // Without a group the id is undefined and the text ends in "to Ungrouped".
      onMove: (group) =>
        void moveToGroup(
          { ...target, groupId: group?.id },
          `Moved "${getItemLabel(item)}" to ${group?.name ?? 'Ungrouped'}`,
        ),
      onNewGroup: () => {
        // The item's key goes with the request, so the dialog knows what the new group is for.
        useLibraryStore.getState().requestOpenNewGroupModal(connectionId, category, target.itemKeys)
        openLibraryTab(category)
      },
    }),
    { kind: 'separator' },
  ]
}
