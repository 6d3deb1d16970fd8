/*
 * Orders groups by `sortOrder`, then by name, in a new array.
 */
import { compareNames } from './compareNames'
import type { LibraryGroup } from './libraryGroup'

export const sortGroups = (groups: readonly LibraryGroup[]): LibraryGroup[] =>
  [...groups].sort((a, b) => a.sortOrder - b.sortOrder || compareNames(a.name, b.name))
