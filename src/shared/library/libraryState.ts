import type { LibraryAssignment } from './libraryAssignment'
import type { LibraryGroup } from './libraryGroup'

/** All groups of one connection, and what is in them. */
export interface LibraryState {
  schemaVersion: 1
  connectionId: string
  groups: LibraryGroup[]
  assignments: LibraryAssignment[]
}
