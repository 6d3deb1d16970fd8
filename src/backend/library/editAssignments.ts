/*
 * Works out which group holds which item. An operation takes the library as it was read, builds a
 * new list of assignments and returns it with an answer; writing is left to LibraryStore. The
 * early exits hand back the very same library object, which the store takes as the sign that no
 * write is needed. Placing, pruning and rekeying compare items by the identity from libraryScope,
 * so a key counts only within its connection and category.
 */
import type {
  LibraryAssignment,
  LibraryAssignmentUpdate,
  LibraryPruneResult,
} from '@/shared/library/libraryAssignment'
import { isLibraryCategory, type LibraryCategory } from '@/shared/library/libraryCategory'
import { readItemKey } from '@/shared/library/libraryItemKey'
import { trimmed } from '@/shared/storedValues'
import type { LibraryChange, LibraryStoreFile } from './libraryFile'
import { distinctItems, identityOf, isIn, placeItems, takeItemsOut } from './libraryScope'

/** Moves items into a group from wherever they were; without a group, out of every one. */
export const setAssignments = (
  library: LibraryStoreFile,
  input: LibraryAssignmentUpdate,
  now: string,
): LibraryChange<LibraryAssignment[]> => {
  const scope = { connectionId: trimmed(input.connectionId), category: input.category }
  if (!scope.connectionId || !isLibraryCategory(input.category))
    throw new Error('Valid connectionId and category are required to update group assignments.')
  const groupId = trimmed(input.groupId)
  // The group must be in the same connection and category as the items. An id that exists
  // elsewhere is refused like an unknown one.
  if (groupId && !library.groups.filter(isIn(scope)).some((group) => group.id === groupId))
    throw new Error(`Target library group "${groupId}" does not exist.`)

  // Blank and repeated keys are dropped here. If none is left, the library goes back as it came.
  const items = distinctItems(scope, input.itemKeys)
  if (!items.length) return [library, library.assignments.filter(isIn(scope))]
  const assignments = groupId
    ? placeItems(
        library.assignments,
        items.map((item) => ({ ...item, groupId, assignedAt: now })),
      )
    : takeItemsOut(library.assignments, items)
  // The answer lists all assignments of the category, not just the ones that were moved.
  return [{ ...library, assignments }, assignments.filter(isIn(scope))]
}

const removeAssignments = (
  library: LibraryStoreFile,
  isGone: (assignment: LibraryAssignment) => boolean,
): LibraryChange<number> => {
  const assignments = library.assignments.filter((assignment) => !isGone(assignment))
  const removed = library.assignments.length - assignments.length
  // With nothing removed the old object is returned, so that a prune that finds nothing causes no
  // write.
  return [removed ? { ...library, assignments } : library, removed]
}

export const pruneStale = (
  library: LibraryStoreFile,
  connectionId: string,
  category: LibraryCategory,
  validItemKeys: string[],
): LibraryChange<LibraryPruneResult> => {
  if (!isLibraryCategory(category)) return [library, { removed: 0 }]
  const scope = { connectionId: trimmed(connectionId), category }
  const isInScope = isIn(scope)
  // An empty list of valid keys gives an empty set, and then all assignments in the scope are
  // removed.
  const valid = new Set(distinctItems(scope, validItemKeys).map(identityOf))
  const [pruned, removed] = removeAssignments(
    library,
    (assignment) => isInScope(assignment) && !valid.has(identityOf(assignment)),
  )
  return [pruned, { removed }]
}

/** If the new key was already in a group, that assignment is replaced. */
export const rekeyItem = (
  library: LibraryStoreFile,
  connectionId: string,
  category: LibraryCategory,
  oldItemKey: string,
  newItemKey: string,
  now: string,
): LibraryChange<boolean> => {
  if (!isLibraryCategory(category)) return [library, false]
  const scope = { connectionId: trimmed(connectionId), category }
  const oldItem = { ...scope, itemKey: readItemKey(oldItemKey) }
  const newItem = { ...scope, itemKey: readItemKey(newItemKey) }
  const found = library.assignments.find((assignment) => identityOf(assignment) === identityOf(oldItem))
  // A blank new key leaves the item where it was.
  if (!found || !newItem.itemKey) return [library, false]

  // The copy keeps the group of the old assignment; only key and time are new.
  const rekeyed = { ...found, itemKey: newItem.itemKey, assignedAt: now }
  // Both keys are taken out before the new record is added, otherwise an item could have two
  // assignments. With "old" and "new" in one group, only "new" is left.
  const assignments = [...takeItemsOut(library.assignments, [oldItem, newItem]), rekeyed]
  return [{ ...library, assignments }, true]
}

/** Without a connection the items leave their groups in all of them. */
export const removeItemAssignments = (
  library: LibraryStoreFile,
  connectionId: string | null,
  category: LibraryCategory,
  itemKeys: readonly string[],
): LibraryChange<number> => {
  if (!isLibraryCategory(category)) return [library, 0]
  const limit = trimmed(connectionId)
  // Keys are compared exactly as given, so "A1" doesn't remove "a1".
  return removeAssignments(
    library,
    (assignment) =>
      assignment.category === category &&
      (!limit || assignment.connectionId === limit) &&
      itemKeys.includes(assignment.itemKey),
  )
}
