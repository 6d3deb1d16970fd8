import { JsonFile } from '@/backend/stores/jsonFile'
import { isRecord } from '@/shared/isRecord'
import type { LibraryAssignment } from '@/shared/library/libraryAssignment'
import type { LibraryGroup } from '@/shared/library/libraryGroup'
import { normalizeAssignments } from './normalizeAssignment'
import { normalizeGroupRecord } from './normalizeGroup'

/** The user's groups in every connection, and what is in them. */
export interface LibraryStoreFile {
  schemaVersion: 1
  /** In the order in which they were made. */
  groups: LibraryGroup[]
  assignments: LibraryAssignment[]
}

const readGroups = (value: unknown, now: string): LibraryGroup[] => {
  const byId = new Map<string, LibraryGroup>()
  for (const record of Array.isArray(value) ? value : []) {
    const group = normalizeGroupRecord(record, now)
    if (group && !byId.has(group.id)) byId.set(group.id, group)
  }
  return [...byId.values()]
}

/** What isn't a valid record is left out, and is gone from the file after the next change. */
const parse = (json: unknown): LibraryStoreFile | null => {
  if (!isRecord(json)) return null
  const now = new Date().toISOString()
  const groups = readGroups(json.groups, now)
  const assignments = Array.isArray(json.assignments) ? json.assignments : []
  return { schemaVersion: 1, groups, assignments: normalizeAssignments(assignments, groups, now) }
}

export const libraryFile = new JsonFile<LibraryStoreFile>('library-groups.json', {
  empty: () => ({ schemaVersion: 1, groups: [], assignments: [] }),
  parse,
})

/** The library after an operation, and the operation's result. An unchanged library is not written again. */
export type LibraryChange<R> = readonly [library: LibraryStoreFile, answer: R]
