import { randomUUID } from 'node:crypto'
import { isRecord } from '@/shared/isRecord'
import type { LibraryAssignment } from '@/shared/library/libraryAssignment'
import type { LibraryGroup } from '@/shared/library/libraryGroup'
import { findFreeName, findGroupNamed } from './groupName'
import type { LibraryChange, LibraryStoreFile } from './libraryFile'
import { isIn, nextSortOrder, placeItems } from './libraryScope'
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

export const importBatch = (
  library: LibraryStoreFile,
  { groups: incomingGroups, assignments: incomingAssignments, mode = 'copy' }: LibraryImportBatch,
  now: string,
): LibraryChange<LibraryImportResult> => {
  const groups = [...library.groups]
  /** Maps a group's id in the file to the group that gets its items here. */
  const groupIds = new Map<unknown, string>()
  let groupsWritten = 0

  for (const record of incomingGroups) {
    const incoming = normalizeGroupRecord(record, now)
    if (!incoming) continue
    const scopeGroups = groups.filter(isIn(incoming))
    const position = groups.findIndex((group) => group.id === incoming.id)
    const namesake = findGroupNamed(scopeGroups, incoming.name)
    const current = groups[position]

    if (current && mode === 'merge') {
      groups[position] = { ...incoming, createdAt: current.createdAt }
      groupIds.set(incoming.id, incoming.id)
    } else if (current) {
      const id = randomUUID()
      groups.push({ ...incoming, id })
      groupIds.set(incoming.id, id)
    } else if (namesake && mode === 'merge') {
      groupIds.set(incoming.id, namesake.id)
      continue
    } else if (namesake) {
      const name = findFreeName(scopeGroups, incoming.name)
      groups.push({ ...incoming, name, sortOrder: nextSortOrder(scopeGroups) })
    } else {
      groups.push(incoming)
    }
    groupsWritten++
  }

  const moved = incomingAssignments.map((assignment: unknown) =>
    isRecord(assignment)
      ? { ...assignment, groupId: groupIds.get(assignment.groupId) ?? assignment.groupId }
      : assignment,
  )
  const placed = normalizeAssignments(moved, groups, now)
  const result = { groupsWritten, assignmentsWritten: placed.length }
  if (!groupsWritten && !placed.length) return [library, result]
  return [{ ...library, groups, assignments: placeItems(library.assignments, placed) }, result]
}
