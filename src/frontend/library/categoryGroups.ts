/*
 * Narrows the groups and assignments kept per connection to one category. A null or unknown
 * connection gives an empty result, so callers need no check of their own.
 */
import type { LibraryAssignment } from '@/shared/library/libraryAssignment'
import type { LibraryCategory } from '@/shared/library/libraryCategory'
import type { LibraryGroup } from '@/shared/library/libraryGroup'
import { sortGroups } from '@/shared/library/sortGroups'

export const getCategoryGroups = (
  groupsByConnection: Record<string, LibraryGroup[]>,
  connectionId: string | null,
  category: LibraryCategory,
): LibraryGroup[] => {
  // An unknown id yields undefined, which also ends in the empty list.
  const groups = (connectionId && groupsByConnection[connectionId]) || []
  // The filter makes a new array, so sorting can't reorder the one in the store.
  return sortGroups(groups.filter((group) => group.category === category))
}

/** From item key to group id. */
export const getCategoryAssignmentMap = (
  assignmentsByConnection: Record<string, LibraryAssignment[]>,
  connectionId: string | null,
  category: LibraryCategory,
): Map<string, string> => {
  const assignments = (connectionId && assignmentsByConnection[connectionId]) || []
  // Should a key occur twice, the later assignment wins.
  return new Map(
    assignments
      .filter((assignment) => assignment.category === category)
      .map(({ itemKey, groupId }) => [itemKey, groupId]),
  )
}
