/*
 * Brings groups and assignments from a batch into the library. The groups go first: two maps, by
 * id and by name, start with the library's own groups and are updated by put, so a later record
 * sees what earlier ones did. Where each group ended up is noted in groupIds, and the assignments
 * are then redirected by it and placed.
 */
import { randomUUID } from 'node:crypto'
import { isRecord } from '@/shared/isRecord'
import type { LibraryAssignment } from '@/shared/library/libraryAssignment'
import type { LibraryGroup } from '@/shared/library/libraryGroup'
import { findFreeName } from './groupName'
import type { LibraryChange, LibraryStoreFile } from './libraryFile'
import { identityOf, isIn, nextSortOrder, placeItems } from './libraryScope'
import { normalizeAssignments } from './normalizeAssignment'
import { normalizeGroupRecord } from './normalizeGroup'

/** From a project file, already moved to the connections it goes to. */
export interface LibraryImportBatch {
  groups: readonly LibraryGroup[]
  assignments: readonly LibraryAssignment[]
  /** `merge` joins groups that are here already; `copy`, the default, keeps both. */
  mode?: 'copy' | 'merge'
}

interface LibraryImportResult {
  groupsWritten: number
  assignmentsWritten: number
}

/** Names are taken within one category of one connection. */
const nameKeyOf = (group: LibraryGroup): string => identityOf({ ...group, itemKey: group.name.toLowerCase() })

export const importBatch = (
  library: LibraryStoreFile,
  { groups: incomingGroups, assignments: incomingAssignments, mode = 'copy' }: LibraryImportBatch,
  now: string,
): LibraryChange<LibraryImportResult> => {
  const groups = new Map<string, LibraryGroup>()
  const groupsByName = new Map<string, LibraryGroup>()
  const put = (group: LibraryGroup) => {
    // An id that is already in the map keeps its position, so a merged group doesn't move in the
    // file.
    groups.set(group.id, group)
    groupsByName.set(nameKeyOf(group), group)
  }
  library.groups.forEach(put)
  /** Maps a group's id in the file to the group that gets its items here. */
  const groupIds = new Map<unknown, string>()
  let groupsWritten = 0

  for (const record of incomingGroups) {
    const incoming = normalizeGroupRecord(record, now)
    if (!incoming) continue
    const current = groups.get(incoming.id)
    const namesake = groupsByName.get(nameKeyOf(incoming))

    if (current && mode === 'merge') {
      const nameKey = nameKeyOf(current)
      // Frees the old name for later records, but only if it still points to this group. When A
      // has just been renamed to B, the entry for "b" belongs to it and must survive the turn of
      // the former B.
      if (groupsByName.get(nameKey) === current) groupsByName.delete(nameKey)
      // The incoming record replaces everything but the date of creation.
      put({ ...incoming, createdAt: current.createdAt })
      groupIds.set(incoming.id, incoming.id)
    } else if (current) {
      const id = randomUUID()
      put({ ...incoming, id })
      groupIds.set(incoming.id, id)
    } else if (namesake && mode === 'merge') {
      // The items go to the group that has the name. Nothing of the incoming group is written, so
      // it skips the count below.
      groupIds.set(incoming.id, namesake.id)
      continue
    } else if (namesake) {
      const scopeGroups = [...groups.values()].filter(isIn(incoming))
      const name = findFreeName(scopeGroups, incoming.name)
      // The renamed copy goes to the end of its category.
      put({ ...incoming, name, sortOrder: nextSortOrder(scopeGroups) })
    } else {
      put(incoming)
    }
    groupsWritten++
  }

  // A group id that the batch didn't map stays as it is and may still name a group of the library.
  const moved = incomingAssignments.map((assignment: unknown) =>
    isRecord(assignment)
      ? { ...assignment, groupId: groupIds.get(assignment.groupId) ?? assignment.groupId }
      : assignment,
  )
  const placed = normalizeAssignments(moved, [...groups.values()], now)
  const result = { groupsWritten, assignmentsWritten: placed.length }
  if (!groupsWritten && !placed.length) return [library, result]
  return [
    { ...library, groups: [...groups.values()], assignments: placeItems(library.assignments, placed) },
    result,
  ]
}
