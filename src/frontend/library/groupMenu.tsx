import { FolderInput, FolderPlus } from 'lucide-react'
import { attempt, showToast } from '@/frontend/shell/toasts'
import type { Icon } from '@/frontend/ui/icon'
import type { MenuRow } from '@/frontend/ui/overlay/menuEntry'
import type { LibraryAssignmentUpdate } from '@/shared/library/libraryAssignment'
import type { LibraryGroup } from '@/shared/library/libraryGroup'
import { getCategoryAssignmentMap, getCategoryGroups } from './categoryGroups'
import { GroupDot, GroupRing } from './groups/GroupMarks'
import { useLibraryStore } from './libraryStore'

export const dotOf =
  ({ colorToken }: LibraryGroup): Icon =>
  () => <GroupDot colorToken={colorToken} />

/** Tells the user whether the items were moved, and returns it. */
export const moveToGroup = async (move: LibraryAssignmentUpdate, message: string): Promise<boolean> => {
  const { ok } = await attempt('Failed to move to group', async () => {
    await useLibraryStore.getState().assignItems(move)
    showToast(message, move.groupId === undefined ? 'info' : 'success')
  })
  return ok
}

interface GroupMenu extends Omit<LibraryAssignmentUpdate, 'groupId'> {
  /** The item whose group is marked. */
  clickedKey: string
  /** Offers to leave the group only when the item is in one. */
  needsGroupToLeave?: boolean
  newGroupLabel: string
  onMove: (group?: LibraryGroup) => void
  onNewGroup: () => void
}

/** "Move to Group": the groups of the user's own, the way out of them, and a new one. */
export const groupMenu = (menu: GroupMenu): MenuRow => {
  const { connectionId, category, itemKeys, clickedKey, needsGroupToLeave, onMove } = menu
  const { groupsByConnection, assignmentsByConnection } = useLibraryStore.getState()
  const current = getCategoryAssignmentMap(assignmentsByConnection, connectionId, category).get(clickedKey)
  return {
    kind: 'menu',
    icon: FolderInput,
    label: itemKeys.length > 1 ? `Move ${itemKeys.length} items to Group` : 'Move to Group',
    entries: [
      ...getCategoryGroups(groupsByConnection, connectionId, category).map((group) => ({
        kind: 'radio' as const,
        icon: dotOf(group),
        label: group.name,
        checked: group.id === current,
        onSelect: () => onMove(group),
      })),
      { kind: 'separator' },
      {
        kind: 'radio',
        icon: GroupRing,
        label: 'Ungrouped',
        checked: current === undefined,
        disabled: needsGroupToLeave && current === undefined,
        onSelect: () => onMove(),
      },
      { icon: FolderPlus, label: menu.newGroupLabel, onSelect: menu.onNewGroup },
    ],
  }
}
