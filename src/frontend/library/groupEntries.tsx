/*
 * Builds the menu entries that move one item between groups. Both stores are read once, when the
 * entries are built, so the listed groups and the marked one are a snapshot that does not follow
 * later changes. Choosing a group sends one assignment and reports the outcome in a toast, while
 * the entry for a new group hands the item's key on with a request for the editor.
 */
import { FolderInput, FolderPlus } from 'lucide-react'
import { isHere } from '@/frontend/shell/coming'
import { reportFailure, showToast } from '@/frontend/shell/toasts'
import {
  type ExplorerItem,
  getItemCategory,
  getItemId,
  getItemLabel,
} from '@/frontend/state/items/explorerItem'
import { useWorkbenchStore } from '@/frontend/state/workbench/workbenchStore'
import type { Icon } from '@/frontend/ui/icon'
import type { MenuEntries } from '@/frontend/ui/overlay/menuEntry'
import type { LibraryGroup } from '@/shared/library/libraryGroup'
import { getCategoryAssignmentMap, getCategoryGroups } from './categoryGroups'
import { getLibraryColorSwatch } from './groupColors'
import { useLibraryStore } from './libraryStore'

/**
 * Binds the colour into a component, because an entry's `icon` is a component type and the entry
 * has no field for a colour.
 */
const dotOf =
  ({ colorToken }: LibraryGroup): Icon =>
  () => (
    <span className="size-2.5 rounded-full" style={{ background: getLibraryColorSwatch(colorToken).color }} />
  )

/** "Move to Group": the groups of the user's own, and the way out of them. */
export const groupEntries = (item: ExplorerItem): MenuEntries => {
  const { activeConnectionId: connectionId, openLibraryTab } = useWorkbenchStore.getState()
  const { groupsByConnection, assignmentsByConnection, assignItems, requestOpenNewGroupModal } =
    useLibraryStore.getState()
  const category = getItemCategory(item)
  // Without a connection or a category there is no list of groups to offer, so the submenu and its
  // separator are both left out.
  if (!connectionId || !category) return []
  const itemKey = getItemId(item)
  const groups = getCategoryGroups(groupsByConnection, connectionId, category)
  // Undefined for an item in no group, which is what marks "Ungrouped" below.
  const current = getCategoryAssignmentMap(assignmentsByConnection, connectionId, category).get(itemKey)

  const move = async (group?: LibraryGroup) => {
    try {
      // A missing group sends an undefined id, which takes the item out of its group.
      await assignItems({ connectionId, category, itemKeys: [itemKey], groupId: group?.id })
      const target = group?.name ?? 'Ungrouped'
      showToast(`Moved "${getItemLabel(item)}" to ${target}`, group ? 'success' : 'info')
    } catch (error) {
      reportFailure(error, 'Failed to move to group')
    }
  }

  return [
    {
      kind: 'menu',
      icon: FolderInput,
      label: 'Move to Group',
      entries: [
        ...groups.map((group) => ({
          kind: 'radio' as const,
          icon: dotOf(group),
          label: group.name,
          checked: group.id === current,
          // The promise can be dropped, since `move` reports its own failures.
          onSelect: () => void move(group),
        })),
        { kind: 'separator' },
        {
          kind: 'radio',
          label: 'Ungrouped',
          checked: current === undefined,
          disabled: current === undefined,
          onSelect: () => void move(),
        },
        { kind: 'separator' },
        {
          icon: FolderPlus,
          label: '+ New Group…',
          onSelect: () => {
            // The request is made before the tab is opened, so it is already in place when the tab
            // draws.
            requestOpenNewGroupModal(connectionId, category, [itemKey])
            if (isHere('library')) openLibraryTab(category)
          },
        },
      ],
    },
    { kind: 'separator' },
  ]
}
