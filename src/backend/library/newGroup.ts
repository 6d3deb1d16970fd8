import { randomUUID } from 'node:crypto'
import {
  isLibraryGroupColorToken,
  isLibraryGroupIconKey,
  LIBRARY_GROUP_COLOR_TOKENS,
  type LibraryGroup,
} from '@/shared/library/libraryGroup'
import { type LibraryScope, nextSortOrder } from './libraryScope'

interface GroupLook {
  name: string
  colorToken?: unknown
  icon?: unknown
}

/** Comes last in its scope. Without a colour of its own it takes the next of the palette. */
export const newGroup = (
  { connectionId, category }: LibraryScope,
  scopeGroups: readonly LibraryGroup[],
  { name, colorToken, icon }: GroupLook,
  now: string,
): LibraryGroup => ({
  id: randomUUID(),
  connectionId,
  category,
  name,
  colorToken: isLibraryGroupColorToken(colorToken)
    ? colorToken
    : (LIBRARY_GROUP_COLOR_TOKENS[scopeGroups.length % LIBRARY_GROUP_COLOR_TOKENS.length] ?? 'series1'),
  icon: isLibraryGroupIconKey(icon) ? icon : 'folder',
  sortOrder: nextSortOrder(scopeGroups),
  createdAt: now,
  updatedAt: now,
})
