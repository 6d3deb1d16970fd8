/*
 * Stores the groups of all connections in one file and offers the operations on them. A changing
 * method passes a function to change, which reads the library, lets the function compute a new
 * one, writes it if it is another object, and returns the answer. The store itself holds no copy,
 * so a call starts from what libraryFile reads. Restoring a snapshot is the exception: it writes
 * directly.
 */
import type { LibraryAssignment, LibraryAssignmentUpdate } from '@/shared/library/libraryAssignment'
import type { LibraryCategory } from '@/shared/library/libraryCategory'
import type { LibraryGroup, LibraryGroupInput, LibraryGroupUpdate } from '@/shared/library/libraryGroup'
import type { LibraryState } from '@/shared/library/libraryState'
import type { SmartGroupPromotion } from '@/shared/library/smartGroupPromotion'
import { sortGroups } from '@/shared/library/sortGroups'
import { trimmed } from '@/shared/storedValues'
import { pruneStale, rekeyItem, removeItemAssignments, setAssignments } from './editAssignments'
import { createGroup, deleteGroup, reorderGroups, restoreGroup, updateGroup } from './editGroups'
import { importBatch, type LibraryImportBatch } from './importBatch'
import { type LibraryChange, type LibraryStoreFile, libraryFile } from './libraryFile'
import { promoteSmartGroups } from './promoteSmartGroups'

/**
 * Both counts are 0 when the connection had nothing here.
 */
interface LibraryConnectionDeleteResult {
  removedGroups: number
  removedAssignments: number
}

/** Both maps leave out connections that have nothing to list. */
interface LibraryConnectionExport {
  libraryGroupsByConnection: Record<string, LibraryGroup[]>
  libraryAssignmentsByConnection: Record<string, LibraryAssignment[]>
}

/** The user's groups of library items. The items live in their own stores: here are only their keys. */
export class LibraryStore {
  /** Before an import that may have to be taken back. */
  getAllSnapshot(): LibraryStoreFile {
    return libraryFile.read()
  }

  /**
   * Replaces the library of every connection, so whatever was changed since the snapshot is lost,
   * not only the import.
   */
  restoreAllSnapshot({ groups, assignments }: LibraryStoreFile): void {
    libraryFile.write({ schemaVersion: 1, groups, assignments })
  }

  getState(connectionId: string): LibraryState {
    const id = trimmed(connectionId)
    // A blank id doesn't read the file and gives an empty state.
    const { groups, assignments } = id ? libraryFile.read() : { groups: [], assignments: [] }
    // The groups are sorted for display, while the assignments stay in the order of the file.
    return {
      schemaVersion: 1,
      connectionId: id,
      groups: sortGroups(groups.filter((group) => group.connectionId === id)),
      assignments: assignments.filter((assignment) => assignment.connectionId === id),
    }
  }

  /**
   * Throws if the connection or name is missing, the category is unknown, or the name is too long
   * or taken.
   */
  createGroup(input: LibraryGroupInput) {
    return this.change((library, now) => createGroup(library, input, now))
  }

  /** Null when the connection has no such group. */
  updateGroup(input: LibraryGroupUpdate) {
    return this.change((library, now) => updateGroup(library, input, now))
  }

  /**
   * The answer holds the group and its former assignments. Keep both, as restoreGroup needs them
   * to undo the deletion.
   */
  deleteGroup(connectionId: string, groupId: string) {
    return this.change((library) => deleteGroup(library, connectionId, groupId))
  }

  restoreGroup(group: LibraryGroup, assignments: LibraryAssignment[]) {
    return this.change((library, now) => restoreGroup(library, group, assignments, now))
  }

  /**
   * Returns the groups of the category in their new order.
   */
  reorderGroups(connectionId: string, category: LibraryCategory, orderedGroupIds: string[]) {
    return this.change((library, now) => reorderGroups(library, connectionId, category, orderedGroupIds, now))
  }

  setAssignments(input: LibraryAssignmentUpdate) {
    return this.change((library, now) => setAssignments(library, input, now))
  }

  promoteSmartGroups(input: SmartGroupPromotion) {
    return this.change((library, now) => promoteSmartGroups(library, input, now))
  }

  /**
   * The list must name all items that still exist in this category of the connection: an item that
   * is missing from it loses its group.
   */
  pruneStale(connectionId: string, category: LibraryCategory, validItemKeys: string[]) {
    return this.change((library) => pruneStale(library, connectionId, category, validItemKeys))
  }

  /**
   * False means that the item was in no group or the new key is blank; nothing is written then.
   */
  rekeyItem(connectionId: string, category: LibraryCategory, oldItemKey: string, newItemKey: string) {
    return this.change((library, now) =>
      rekeyItem(library, connectionId, category, oldItemKey, newItemKey, now),
    )
  }

  /** For items that were deleted. They stay deleted, even if their places in the groups can't be removed. */
  forgetItems(connectionId: string | null, category: LibraryCategory, itemKeys: string[]): void {
    try {
      this.removeItemAssignments(connectionId, category, itemKeys)
    } catch (error) {
      console.warn('Deleted items could not be taken out of their groups.', error)
    }
  }

  /** Returns how many assignments were removed. */
  removeItemAssignments(connectionId: string | null, category: LibraryCategory, itemKeys: string[]) {
    return this.change((library) => removeItemAssignments(library, connectionId, category, itemKeys))
  }

  deleteByConnection(connectionId: string): LibraryConnectionDeleteResult {
    const id = trimmed(connectionId)
    // Returns the library itself if nothing belonged to the connection, so that no file is written
    // for it.
    return this.change((library) => {
      const groups = library.groups.filter((group) => group.connectionId !== id)
      const assignments = library.assignments.filter((assignment) => assignment.connectionId !== id)
      const removedGroups = library.groups.length - groups.length
      const removedAssignments = library.assignments.length - assignments.length
      const isChanged = removedGroups + removedAssignments > 0
      return [
        isChanged ? { ...library, groups, assignments } : library,
        { removedGroups, removedAssignments },
      ]
    })
  }

  /**
   * The ids become the keys of both maps exactly as they are passed in.
   */
  exportForConnections(connectionIds: string[]): LibraryConnectionExport {
    const { groups, assignments } = libraryFile.read()
    // Connections without records are filtered out. For c1 and c2 with groups in c1 only, the map
    // of groups has the single key c1.
    const byConnection = <T extends { connectionId: string }>(records: T[]): Record<string, T[]> =>
      Object.fromEntries(
        connectionIds
          .map((id) => [id, records.filter((record) => record.connectionId === id)] as const)
          .filter(([, own]) => own.length > 0),
      )
    // Sorting comes before splitting. Filtering keeps the order, so the groups of each connection
    // are sorted too.
    return {
      libraryGroupsByConnection: byConnection(sortGroups(groups)),
      libraryAssignmentsByConnection: byConnection(assignments),
    }
  }

  /**
   * Answers how many groups and assignments were written. Take a snapshot first if the import may
   * have to be undone.
   */
  importBatch(batch: LibraryImportBatch) {
    return this.change((library, now) => importBatch(library, batch, now))
  }

  /**
   * The function must build a new library and not alter the one it gets: a library changed in
   * place is still the same object and would not be written. If it throws, the write is never
   * reached and the file stays as it was. All records of one change share one time.
   */
  private change<R>(make: (library: LibraryStoreFile, now: string) => LibraryChange<R>): R {
    const library = libraryFile.read()
    const [changed, answer] = make(library, new Date().toISOString())
    if (changed !== library) libraryFile.write(changed)
    return answer
  }
}
