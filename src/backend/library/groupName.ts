/*
 * Cleans group names and keeps them unique among the groups that the caller passes in. Input from
 * the user is refused with an error if it is blank, too long or taken; restoring and importing
 * look for a free name instead.
 */
import { LIBRARY_GROUP_MAX_NAME_LENGTH, type LibraryGroup } from '@/shared/library/libraryGroup'

/**
 * Anything but a string counts as blank.
 */
export const collapseWhiteSpace = (name: unknown): string =>
  typeof name === 'string' ? name.trim().replace(/\s+/g, ' ') : ''

/** A name as the user typed it. */
export const normalizeGroupName = (name: unknown): string => {
  const collapsed = collapseWhiteSpace(name)
  if (!collapsed) throw new Error('Group name is required.')
  // The length is measured after collapsing, so surplus spaces don't count.
  if (collapsed.length > LIBRARY_GROUP_MAX_NAME_LENGTH)
    throw new Error(`Group name must be ${LIBRARY_GROUP_MAX_NAME_LENGTH} characters or fewer.`)
  return collapsed
}

export const findGroupNamed = (scope: readonly LibraryGroup[], name: string): LibraryGroup | undefined =>
  scope.find((group) => group.name.toLowerCase() === name.toLowerCase())

export const refuseTakenName = (scope: readonly LibraryGroup[], name: string): void => {
  const taken = findGroupNamed(scope, name)
  if (taken) throw new Error(`A group named "${taken.name}" already exists in this category.`)
}

/** The name itself, or with the first free number. A long name gives way, so that the number fits. */
export const findFreeName = (scope: readonly LibraryGroup[], name: string): string => {
  let candidate = name
  for (let number = 2; findGroupNamed(scope, candidate); number++) {
    const suffix = ` (${number})`
    // Cuts the original name, not the last candidate, so " (3)" replaces " (2)" instead of
    // following it. At a limit of 48, a name of 48 characters keeps 44 before " (2)".
    candidate = name.slice(0, LIBRARY_GROUP_MAX_NAME_LENGTH - suffix.length) + suffix
  }
  return candidate
}
