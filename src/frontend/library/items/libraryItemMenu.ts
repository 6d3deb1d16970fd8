/*
 * Builds the context menu of a library item: its own commands first, then favorite and group, and
 * deletion last. The commands come from `listItemCommands`, so the menu and the buttons share
 * their actions. Connection and capabilities are read from the current source when the menu is
 * built, not followed afterwards.
 */
import { groupMenu } from '@/frontend/library/groupMenu'
import { handleAssignItemsToGroup } from '@/frontend/library/groups/groupCommands'
import type { GroupRequest } from '@/frontend/library/groups/saveGroup'
import type { LibraryItem } from '@/frontend/library/pipeline/libraryItem'
import { currentSource } from '@/frontend/state/items/currentSource'
import { getItemCategory } from '@/frontend/state/items/explorerItem'
import { favoriteEntry, handleToggleItemFavorite } from '@/frontend/state/items/favoriteActions'
import { deleteEntry } from '@/frontend/state/items/mayDelete'
import type { MenuEntries } from '@/frontend/ui/overlay/menuEntry'
import { deleteItem } from './itemActions'
import { listItemCommands } from './itemCommands'

/**
 * A kind without a label gets no delete entry. A kind added here also needs a case in
 * `deleteItem`, which otherwise answers with a failure.
 */
const DELETE_LABELS: Partial<Record<LibraryItem['kind'], string>> = {
  insight: 'Delete Insight',
  savedQuery: 'Delete Saved Query',
  worksheet: 'Delete Worksheet',
}

/** Only a move takes `itemKeys`; every other entry acts on the item alone. */
export const libraryItemMenu = (
  item: LibraryItem,
  itemKeys: string[],
  editGroup: (request: GroupRequest) => void,
): MenuEntries => {
  const { connectionId, capabilities } = currentSource()
  // Groups are stored per connection, so without one the menu stays empty as a whole.
  if (!connectionId) return []
  // A `null` category means that the item can't be grouped, and the group entry is left out.
  const category = getItemCategory(item)
  const deleteLabel = DELETE_LABELS[item.kind]
  return [
    ...listItemCommands(item, capabilities).flatMap(({ menu, icon, run }) =>
      menu ? { label: menu, icon, onSelect: run } : [],
    ),
    { kind: 'separator' },
    { ...favoriteEntry(item), onSelect: () => handleToggleItemFavorite(item) },
    category !== null &&
      groupMenu({
        connectionId,
        category,
        itemKeys,
        clickedKey: item.itemKey,
        newGroupLabel: 'New Group…',
        // A missing `group` stands for taking the items out of their group, which also changes the
        // message.
        onMove: (group) =>
          void handleAssignItemsToGroup(
            { connectionId, category },
            itemKeys,
            group,
            group ? `Moved to "${group.name}"` : 'Moved to Ungrouped',
          ),
        onNewGroup: () => editGroup({ category, itemKeys }),
      }),
    { kind: 'separator' },
    deleteLabel !== undefined && deleteEntry(item, () => void deleteItem(item), deleteLabel),
  ]
}
