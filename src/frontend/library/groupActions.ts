/*
 * Sends changes of groups and assignments to the workbench first and then brings the store in line
 * with the reply, so a call that fails leaves the store's lists as they were. Creating and
 * restoring load the connection's library anew; the other changes work the reply into the lists. A
 * list holds all categories of a connection together, which is why a reply for one category is
 * joined with the entries of the others. A deletion also keeps what an undo needs while its notice
 * is open.
 */
import { workbench } from '@/frontend/shell/workbench'
import type { LibraryState } from '@/shared/library/libraryState'
import { LIBRARY_GROUP_FILTER_ALL } from './groupFilter'
import type { GroupActions, LibraryActionGroup } from './libraryStoreState'
import { saveLibraryPrefsMap } from './prefsMap'
import { scheduleMruFlush } from './recencyMap'
import { withoutConnection } from './withoutConnection'

const UNDO_TOAST_DURATION_MS = 8_000

/** How a category looks as soon as the user has groups of their own in it. */
const OWN_GROUPS_SHOWN = {
  groupingMode: 'custom',
  hasExplicitGroupingMode: true,
  selectedGroupFilter: LIBRARY_GROUP_FILTER_ALL,
} as const

export const createGroupActions: LibraryActionGroup<GroupActions> = (set, get) => {
  // Shared by all deletions: the store holds one notice at a time, so one timer is enough.
  let undoTimer: ReturnType<typeof setTimeout> | undefined

  const groupsOf = (connectionId: string) => get().groupsByConnection[connectionId] ?? []
  const assignmentsOf = (connectionId: string) => get().assignmentsByConnection[connectionId] ?? []
  // A list that is left out stays as it is, because spreading undefined adds no key. An empty
  // array is truthy, so it does replace the list.
  const setLibrary = (
    connectionId: string,
    { groups, assignments }: Partial<Pick<LibraryState, 'groups' | 'assignments'>>,
  ) =>
    set((state) => ({
      ...(groups && { groupsByConnection: { ...state.groupsByConnection, [connectionId]: groups } }),
      ...(assignments && {
        assignmentsByConnection: { ...state.assignmentsByConnection, [connectionId]: assignments },
      }),
    }))
  /** Closes the undo notice of this group, but not that of a group deleted later. */
  const closeUndoOf = (groupId: string) => {
    if (get().undoDeleteToast?.group.id === groupId) set({ undoDeleteToast: null })
  }

  return {
    loadConnectionLibrary: async (connectionId) => {
      if (!connectionId) return
      try {
        setLibrary(connectionId, await workbench.library.getState(connectionId))
      } catch {
        // What was loaded before still holds, and the Library tab asks again when it opens.
      }
    },

    clearConnectionLibrary: (connectionId) => {
      if (!connectionId) return
      const state = get()
      const mruByConnection = withoutConnection(state.mruByConnection, connectionId)
      const prefsByConnection = withoutConnection(state.prefsByConnection, connectionId)
      // An unchanged map is still the same object, so a connection with nothing stored in it
      // causes no write.
      if (mruByConnection !== state.mruByConnection) scheduleMruFlush(mruByConnection)
      if (prefsByConnection !== state.prefsByConnection) saveLibraryPrefsMap(prefsByConnection)
      // The selection is emptied whichever connection is cleared, but the undo notice goes only
      // when it belongs to this one.
      set({
        groupsByConnection: withoutConnection(state.groupsByConnection, connectionId),
        assignmentsByConnection: withoutConnection(state.assignmentsByConnection, connectionId),
        mruByConnection,
        prefsByConnection,
        selectedItemKeys: [],
        ...(state.undoDeleteToast?.connectionId === connectionId && { undoDeleteToast: null }),
      })
    },

    createGroup: async (input) => {
      const { connectionId, category } = input
      // Asked before the call, because after the reload the new group itself would be found in the
      // category.
      const isFirst = !groupsOf(connectionId).some((group) => group.category === category)
      const group = await workbench.library.createGroup(input)
      // A failed reload is swallowed there, so the group is returned to the caller even when the
      // lists could not be refreshed.
      await get().loadConnectionLibrary(connectionId)
      if (isFirst) get().setCategoryPrefs(connectionId, category, OWN_GROUPS_SHOWN)
      return group
    },

    updateGroup: async (input) => {
      const updated = await workbench.library.updateGroup(input)
      if (!updated) return null
      // The groups are read after the reply has come, so changes made while waiting are kept.
      // Replacing in place also keeps their order.
      const groups = groupsOf(input.connectionId).map((group) => (group.id === updated.id ? updated : group))
      setLibrary(input.connectionId, { groups })
      return updated
    },

    deleteGroup: async (connectionId, groupId) => {
      const reply = await workbench.library.deleteGroup(connectionId, groupId)
      if (!reply.ok) return reply
      const { deletedGroup, formerAssignments } = reply
      const { category } = deletedGroup
      // A filter on the deleted group would match no group any more, so the category goes back to
      // showing everything.
      if (get().prefsByConnection[connectionId]?.[category]?.selectedGroupFilter === groupId)
        get().setCategoryPrefs(connectionId, category, { selectedGroupFilter: LIBRARY_GROUP_FILTER_ALL })
      setLibrary(connectionId, {
        groups: groupsOf(connectionId).filter((group) => group.id !== groupId),
        assignments: assignmentsOf(connectionId).filter((assignment) => assignment.groupId !== groupId),
      })
      set({ undoDeleteToast: { connectionId, group: deletedGroup, formerAssignments } })

      // Suppose a group is deleted, restored under the same id and deleted again within eight
      // seconds: the first timer, if left running, would close the second notice too early.
      clearTimeout(undoTimer)
      undoTimer = setTimeout(() => closeUndoOf(groupId), UNDO_TOAST_DURATION_MS)
      return reply
    },

    restoreGroup: async (group, assignments) => {
      const { ok } = await workbench.library.restoreGroup(group, assignments)
      if (!ok) return false
      // Reached only after a successful restore, so a refused one leaves the notice open for
      // another try until its time is up.
      closeUndoOf(group.id)
      await get().loadConnectionLibrary(group.connectionId)
      return true
    },

    dismissUndoDeleteToast: () => set({ undoDeleteToast: null }),

    reorderGroups: async (connectionId, category, orderedGroupIds) => {
      const reordered = await workbench.library.reorderGroups(connectionId, category, orderedGroupIds)
      // The reordered category moves to the end of the list. With groups A1, B1, A2 and the reply
      // A2, A1, the result is B1, A2, A1: order counts within a category, not across them.
      const others = groupsOf(connectionId).filter((group) => group.category !== category)
      setLibrary(connectionId, { groups: [...others, ...reordered] })
      return reordered
    },

    assignItems: async (input) => {
      const { connectionId, category } = input
      const inCategory = await workbench.library.setAssignments(input)
      // All earlier assignments of the category are dropped here, so the reply has to stand for
      // the whole category and not just for the moved items.
      const others = assignmentsOf(connectionId).filter((assignment) => assignment.category !== category)
      setLibrary(connectionId, { assignments: [...others, ...inCategory] })
      return inCategory
    },

    promoteSmartGroups: async (input) => {
      const { connectionId, category } = input
      const reply = await workbench.library.promoteSmartGroups(input)
      // The lists in this reply replace those of the whole connection, so there is no joining with
      // other categories as above.
      setLibrary(connectionId, reply)
      get().setCategoryPrefs(connectionId, category, OWN_GROUPS_SHOWN)
      return reply
    },
  }
}
