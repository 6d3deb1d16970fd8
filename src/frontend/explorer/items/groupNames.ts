/*
 * Builds a lookup from an item to the lowered name of its library group, so that filtering by
 * group costs one map access per item instead of a search through the assignments.
 */
import { type ExplorerItem, getItemCategory, getItemId } from '@/frontend/state/items/explorerItem'
import type { LibraryAssignment } from '@/shared/library/libraryAssignment'
import type { LibraryCategory } from '@/shared/library/libraryCategory'
import type { LibraryGroup } from '@/shared/library/libraryGroup'

/** In lower case, by the item that lies in the group. */
export type GroupNames = ReadonlyMap<string, string>

/**
 * The category is in the key because the same item key may occur in two categories.
 */
const keyOf = (category: LibraryCategory | null, itemKey: string) => `${category}:${itemKey}`

export const buildGroupNames = (
  groups: readonly LibraryGroup[] = [],
  assignments: readonly LibraryAssignment[] = [],
): GroupNames => {
  const names = new Map(groups.map(({ id, name }) => [id, name.toLowerCase()]))
  return new Map(
    assignments.flatMap(({ category, itemKey, groupId }) => {
      // An assignment whose group is not in the list adds nothing.
      const name = names.get(groupId)
      return name === undefined ? [] : [[keyOf(category, itemKey), name]]
    }),
  )
}

export const getGroupName = (names: GroupNames, item: ExplorerItem): string | undefined =>
  names.size === 0 ? undefined : names.get(keyOf(getItemCategory(item), getItemId(item)))
