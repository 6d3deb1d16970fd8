import type { LibraryAssignment } from './libraryAssignment'
import type { LibraryGroup } from './libraryGroup'

/** Holds what is needed to bring the group back. */
export type LibraryGroupDeleteResult =
  | { ok: true; deletedGroup: LibraryGroup; formerAssignments: LibraryAssignment[] }
  | { ok: false; formerAssignments: [] }

export interface LibraryRestoreResult {
  ok: boolean
}
