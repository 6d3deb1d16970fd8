import type { LibraryAssignment } from '@/shared/library/libraryAssignment'
import type { LibraryCategory } from '@/shared/library/libraryCategory'
import type { LibraryGroup } from '@/shared/library/libraryGroup'
import { assignmentIdentity, readItemKey } from '@/shared/library/libraryItemKey'

/** One category of one connection: names are unique and groups are ordered within it. */
export interface LibraryScope {
  connectionId: string
  category: LibraryCategory
}

export const isIn =
  (scope: LibraryScope) =>
  ({ connectionId, category }: LibraryScope): boolean =>
    connectionId === scope.connectionId && category === scope.category

export const nextSortOrder = (scopeGroups: readonly LibraryGroup[]): number =>
  Math.max(-1, ...scopeGroups.map((group) => group.sortOrder)) + 1

/** The item that a key names, in whatever group it is. */
interface LibraryItem extends LibraryScope {
  itemKey: string
}

export const identityOf = ({ connectionId, category, itemKey }: LibraryItem): string =>
  assignmentIdentity(connectionId, category, itemKey)

/** Each item once. */
export const distinctItems = (scope: LibraryScope, itemKeys: unknown): LibraryItem[] => {
  const keys = new Set((Array.isArray(itemKeys) ? itemKeys : []).map(readItemKey).filter(Boolean))
  const { connectionId, category } = scope
  return [...keys].map((itemKey) => ({ connectionId, category, itemKey }))
}

export const takeItemsOut = (
  assignments: readonly LibraryAssignment[],
  items: readonly LibraryItem[],
): LibraryAssignment[] => {
  const gone = new Set(items.map(identityOf))
  return assignments.filter((assignment) => !gone.has(identityOf(assignment)))
}

/** The items leave the groups they were in. */
export const placeItems = (
  assignments: readonly LibraryAssignment[],
  placed: readonly LibraryAssignment[],
): LibraryAssignment[] => [...takeItemsOut(assignments, placed), ...placed]
