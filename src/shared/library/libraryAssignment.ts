import type { LibraryCategory } from './libraryCategory'

/** An item's place in a group; an item is in one group of its category at most. */
export interface LibraryAssignment {
  connectionId: string
  category: LibraryCategory
  /** The id of a saved item; the full name of a table, view, routine or trigger. */
  itemKey: string
  groupId: string
  assignedAt: string
}

export interface LibraryAssignmentUpdate {
  connectionId: string
  category: LibraryCategory
  itemKeys: string[]
  /** Absent: the items leave the groups they are in. */
  groupId?: string
}

export interface LibraryPruneResult {
  /** How many assignments named an item that is gone. */
  removed: number
}
