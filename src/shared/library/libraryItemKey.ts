import type { LibraryCategory } from './libraryCategory'
import { isSchemaObjectCategory } from './libraryCategoryMeta'

/** Ids match exactly, names of schema objects in any casing. */
export const normalizeItemKeyMatch = (category: LibraryCategory, itemKey: string): string =>
  isSchemaObjectCategory(category) ? itemKey.toLowerCase() : itemKey

/** Two placements with the same identity concern the same item. */
export const assignmentIdentity = (
  connectionId: string,
  category: LibraryCategory,
  itemKey: string,
): string => `${connectionId}::${category}::${normalizeItemKeyMatch(category, itemKey)}`
