/*
 * Creates, edits, deletes, restores and orders groups by building a new library from the one
 * passed in. Within a scope, names must differ by more than casing, and sortOrder gives the place
 * of a group, whereas the array itself keeps the order of creation. What deleteGroup answers is
 * what restoreGroup takes, so the two work as a pair for undoing. Refused input throws before a
 * new library is returned, so nothing of it reaches the file.
 */
import type { LibraryAssignment } from '@/shared/library/libraryAssignment'
import { isLibraryCategory, type LibraryCategory } from '@/shared/library/libraryCategory'
import {
  isLibraryGroupColorToken,
  isLibraryGroupIconKey,
  type LibraryGroup,
  type LibraryGroupDeleteResult,
  type LibraryGroupInput,
  type LibraryGroupUpdate,
  type LibraryRestoreResult,
} from '@/shared/library/libraryGroup'
import { sortGroups } from '@/shared/library/sortGroups'
import { trimmed } from '@/shared/storedValues'
import { findFreeName, normalizeGroupName, refuseTakenName } from './groupName'
import type { LibraryChange, LibraryStoreFile } from './libraryFile'
import { distinctItems, isIn, placeItems } from './libraryScope'
import { newGroup } from './newGroup'
import { normalizeAssignments } from './normalizeAssignment'
import { normalizeGroupRecord } from './normalizeGroup'

/**
 * Connection, category and name are checked in this order, and the first one that fails decides
 * the message.
 */
export const createGroup = (
  library: LibraryStoreFile,
  input: LibraryGroupInput,
  now: string,
): LibraryChange<LibraryGroup> => {
  const scope = { connectionId: trimmed(input.connectionId), category: input.category }
  if (!scope.connectionId) throw new Error('connectionId is required to create a library group.')
  if (!isLibraryCategory(input.category))
    throw new Error(`Unsupported library category: "${String(input.category)}".`)
  const name = normalizeGroupName(input.name)
  const scopeGroups = library.groups.filter(isIn(scope))
  refuseTakenName(scopeGroups, name)

  // The cleaned name stands after the spread, so it wins over the name as typed.
  const group = newGroup(scope, scopeGroups, { ...input, name }, now)
  const placed = distinctItems(scope, input.initialItemKeys).map((item) => ({
    ...item,
    groupId: group.id,
    assignedAt: now,
  }))
  // Items that were in another group of the category move to the new one.
  const assignments = placeItems(library.assignments, placed)
  return [{ ...library, groups: [...library.groups, group], assignments }, group]
}

export const updateGroup = (
  library: LibraryStoreFile,
  input: LibraryGroupUpdate,
  now: string,
): LibraryChange<LibraryGroup | null> => {
  // The input names no category. The group is found by id and connection, and its own category
  // then limits the check for taken names.
  const group = findGroup(library, input.connectionId, input.groupId)
  if (!group) return [library, null]

  const { colorToken, icon } = input
  const updated = { ...group, updatedAt: now }
  if (input.name !== undefined) {
    updated.name = normalizeGroupName(input.name)
    // The group itself is left out of the comparison. So "Finance" may become "FINANCE", but not
    // "sales" while there is a "Sales".
    const others = library.groups.filter(isIn(group)).filter(({ id }) => id !== group.id)
    refuseTakenName(others, updated.name)
  }
  // An unknown colour or icon isn't an error: the group keeps the one it has.
  if (isLibraryGroupColorToken(colorToken)) updated.colorToken = colorToken
  if (isLibraryGroupIconKey(icon)) updated.icon = icon
  return [{ ...library, groups: replaceGroups(library.groups, [updated]) }, updated]
}

export const deleteGroup = (
  library: LibraryStoreFile,
  connectionId: string,
  groupId: string,
): LibraryChange<LibraryGroupDeleteResult> => {
  const deletedGroup = findGroup(library, connectionId, groupId)
  if (!deletedGroup) return [library, { ok: false, formerAssignments: [] }]

  const isInside = (assignment: LibraryAssignment) => assignment.groupId === deletedGroup.id
  const groups = library.groups.filter((group) => group !== deletedGroup)
  // Closes the gap in the order. With groups at 0, 1 and 2, deleting the one at 1 moves the last
  // from 2 to 1. The moved groups keep their updatedAt.
  const renumbered = sortGroups(groups.filter(isIn(deletedGroup))).map((group, sortOrder) => ({
    ...group,
    sortOrder,
  }))
  // The former assignments are read from the library as it was before the deletion, since the new
  // one no longer has them.
  return [
    {
      ...library,
      groups: replaceGroups(groups, renumbered),
      assignments: library.assignments.filter((assignment) => !isInside(assignment)),
    },
    { ok: true, deletedGroup, formerAssignments: library.assignments.filter(isInside) },
  ]
}

/** Items that were put elsewhere in the meantime come back as well. */
export const restoreGroup = (
  library: LibraryStoreFile,
  value: LibraryGroup,
  formerAssignments: LibraryAssignment[],
  now: string,
): LibraryChange<LibraryRestoreResult> => {
  // The group comes back from the caller, so it is normalized like a record from the file.
  const group = normalizeGroupRecord(value, now)
  if (!group) return [library, { ok: false }]

  const { id, connectionId, category } = group
  // The name may have been taken since the deletion. The restored group then gets a number instead
  // of an error.
  const name = findFreeName(library.groups.filter(isIn(group)), group.name)
  // If the id is already there, that group stays as it is and only the items are placed in it.
  const groups = library.groups.some((existing) => existing.id === id)
    ? library.groups
    : [...library.groups, { ...group, name, updatedAt: now }]
  // Connection, category and group are overwritten with those of the restored group, so that no
  // item lands in another scope.
  const assignments = (formerAssignments ?? []).map((assignment) => ({
    ...assignment,
    connectionId,
    category,
    groupId: id,
  }))
  // This needs the new list of groups, because the old one lacks the group that the items go to.
  const placed = normalizeAssignments(assignments, groups, now)
  return [{ ...library, groups, assignments: placeItems(library.assignments, placed) }, { ok: true }]
}

/** Groups that the wanted order leaves out follow in the order they had. */
export const reorderGroups = (
  library: LibraryStoreFile,
  connectionId: string,
  category: LibraryCategory,
  orderedGroupIds: string[],
  now: string,
): LibraryChange<LibraryGroup[]> => {
  const scope = { connectionId: trimmed(connectionId), category }
  const current = sortGroups(library.groups.filter(isIn(scope)))
  if (!current.length) return [library, []]

  // An id that isn't in this category yields an empty list and so falls away.
  const wanted = orderedGroupIds.flatMap((id) => current.find((group) => group.id === id) ?? [])
  // The set keeps the first mention of each group, so wanted ones lead and the rest follow. From
  // A, B, C and the wish C, B, C comes C, B, A. B was at 1 and stays there, so it is passed on
  // untouched with its old updatedAt.
  const reordered = [...new Set([...wanted, ...current])].map((group, sortOrder) =>
    group.sortOrder === sortOrder ? group : { ...group, sortOrder, updatedAt: now },
  )
  return [{ ...library, groups: replaceGroups(library.groups, reordered) }, reordered]
}

/**
 * Ids are trimmed before they are compared. The connection must match too, so a group can't be
 * reached through another connection.
 */
const findGroup = (library: LibraryStoreFile, connectionId: string, groupId: string) =>
  library.groups.find(
    (group) => group.id === trimmed(groupId) && group.connectionId === trimmed(connectionId),
  )

/** Replaces the changed groups and keeps their places in the file. */
const replaceGroups = (groups: readonly LibraryGroup[], changed: readonly LibraryGroup[]): LibraryGroup[] => {
  const byId = new Map(changed.map((group) => [group.id, group]))
  return groups.map((group) => byId.get(group.id) ?? group)
}
