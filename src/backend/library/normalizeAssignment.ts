/*
 * Turns values of unknown shape into assignments that fit the given groups. The groups are indexed
 * by id, each value is checked against that index by itself, and the survivors are merged by
 * identity. A group id is trimmed before the lookup, so a group whose own id has outer blanks is
 * not found.
 */
import { isRecord } from '@/shared/isRecord'
import type { LibraryAssignment } from '@/shared/library/libraryAssignment'
import { isLibraryCategory } from '@/shared/library/libraryCategory'
import type { LibraryGroup } from '@/shared/library/libraryGroup'
import { readItemKey } from '@/shared/library/libraryItemKey'
import { timeOr, trimmed } from '@/shared/storedValues'
import { identityOf } from './libraryScope'

const normalizeAssignmentRecord = (
  value: unknown,
  groupsById: ReadonlyMap<string, LibraryGroup>,
  now: string,
): LibraryAssignment | null => {
  if (!isRecord(value) || !isLibraryCategory(value.category)) return null
  const connectionId = trimmed(value.connectionId)
  const itemKey = readItemKey(value.itemKey)
  const group = groupsById.get(trimmed(value.groupId))
  // An unknown group leaves `group` undefined, which differs from the string `connectionId`, so
  // that record is dropped as well.
  if (!itemKey || group?.connectionId !== connectionId || group.category !== value.category) return null
  return {
    connectionId,
    category: value.category,
    itemKey,
    groupId: group.id,
    assignedAt: timeOr(value.assignedAt, now),
  }
}

/** Each item once, in a group of its own connection and category; its last assignment holds. */
export const normalizeAssignments = (
  values: readonly unknown[],
  groups: readonly LibraryGroup[],
  now: string,
): LibraryAssignment[] => {
  const groupsById = new Map(groups.map((group) => [group.id, group]))
  const byIdentity = new Map<string, LibraryAssignment>()
  for (const value of values) {
    const assignment = normalizeAssignmentRecord(value, groupsById, now)
    // Setting a key again keeps its first place in the map: of A, B, A the later A comes out
    // before B.
    if (assignment) byIdentity.set(identityOf(assignment), assignment)
  }
  return [...byIdentity.values()]
}
