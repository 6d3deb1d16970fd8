/*
 * Connects the bridge's "library" requests to the store, passing the arguments on as they come.
 * Nothing is caught here, so an error from the store, such as a taken group name, goes on to the
 * request table.
 */
import type { RequestTable } from '@/bridge/requestTable'
import type { LibraryStore } from './libraryStore'

/**
 * Snapshots, import, export, rekeying and the removal of deleted items have no handler in this
 * table.
 */
export const registerLibraryHandlers = (requests: RequestTable, library: LibraryStore): void =>
  requests.handle('library', {
    getState: (connectionId) => library.getState(connectionId),
    createGroup: (input) => library.createGroup(input),
    updateGroup: (input) => library.updateGroup(input),
    deleteGroup: (connectionId, groupId) => library.deleteGroup(connectionId, groupId),
    restoreGroup: (group, assignments) => library.restoreGroup(group, assignments),
    reorderGroups: (connectionId, category, groupIds) =>
      library.reorderGroups(connectionId, category, groupIds),
    setAssignments: (input) => library.setAssignments(input),
    promoteSmartGroups: (input) => library.promoteSmartGroups(input),
    pruneStale: (connectionId, category, itemKeys) => library.pruneStale(connectionId, category, itemKeys),
  })
