import type { LibraryCategory } from './libraryCategory'

/** The key as it is: "Users" and "users" can be two tables, and a name may begin or end with a space. Empty: none. */
export const readItemKey = (value: unknown): string =>
  typeof value === 'string' && value.trim() ? value : ''

/** Two placements with the same identity concern the same item. */
export const assignmentIdentity = (
  connectionId: string,
  category: LibraryCategory,
  itemKey: string,
): string => `${connectionId}::${category}::${itemKey}`
