import { workbench } from '@/frontend/shell/workbench'
import { LIBRARY_GROUP_FILTER_ALL } from './groupFilter'
import type { GroupActions, LibraryActionGroup } from './libraryStoreState'
import { saveLibraryPrefsMap, updateCategoryLibraryPrefs } from './prefsMap'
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
  let undoTimer: ReturnType<typeof setTimeout> | undefined

  const groupsOf = (connectionId: string) => get().groupsByConnection[connectionId] ?? []
  const assignmentsOf = (connectionId: string) => get().assignmentsByConnection[connectionId] ?? []
  /** Closes the undo notice of this group, but not that of a group deleted later. */
  const closeUndoOf = (groupId: string) => {
    if (get().undoDeleteToast?.group.id === groupId) set({ undoDeleteToast: null })
  }

  return {
    loadConnectionLibrary: async (connectionId) => {
      if (!connectionId) return
      try {
        const { groups, assignments } = await workbench.library.getState(connectionId)
        set((state) => ({
          groupsByConnection: { ...state.groupsByConnection, [connectionId]: groups },
          assignmentsByConnection: { ...state.assignmentsByConnection, [connectionId]: assignments },
        }))
      } catch {
        // What was loaded before still holds, and the Library tab asks again when it opens.
      }
    },

    clearConnectionLibrary: (connectionId) => {
      if (!connectionId) return
      const state = get()
      const mruByConnection = withoutConnection(state.mruByConnection, connectionId)
      const prefsByConnection = withoutConnection(state.prefsByConnection, connectionId)
      if (mruByConnection !== state.mruByConnection) scheduleMruFlush(mruByConnection)
      if (prefsByConnection !== state.prefsByConnection) saveLibraryPrefsMap(prefsByConnection)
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
      const isFirst = !groupsOf(connectionId).some((group) => group.category === category)
      const group = await workbench.library.createGroup(input)
      await get().loadConnectionLibrary(connectionId)
      if (isFirst) get().setCategoryPrefs(connectionId, category, OWN_GROUPS_SHOWN)
      return group
    },

    updateGroup: async (input) => {
      const updated = await workbench.library.updateGroup(input)
      if (!updated) return null
      const groups = groupsOf(input.connectionId).map((group) => (group.id === updated.id ? updated : group))
      set({ groupsByConnection: { ...get().groupsByConnection, [input.connectionId]: groups } })
      return updated
    },

    deleteGroup: async (connectionId, groupId) => {
      const reply = await workbench.library.deleteGroup(connectionId, groupId)
      if (!reply.ok) return reply
      const { deletedGroup, formerAssignments } = reply
      const { category } = deletedGroup
      const { groupsByConnection, assignmentsByConnection, prefsByConnection } = get()
      const wasShownAlone = prefsByConnection[connectionId]?.[category]?.selectedGroupFilter === groupId
      const prefs = wasShownAlone
        ? updateCategoryLibraryPrefs(prefsByConnection, connectionId, category, {
            selectedGroupFilter: LIBRARY_GROUP_FILTER_ALL,
          })
        : prefsByConnection
      if (wasShownAlone) saveLibraryPrefsMap(prefs)
      set({
        groupsByConnection: {
          ...groupsByConnection,
          [connectionId]: groupsOf(connectionId).filter((group) => group.id !== groupId),
        },
        assignmentsByConnection: {
          ...assignmentsByConnection,
          [connectionId]: assignmentsOf(connectionId).filter((assignment) => assignment.groupId !== groupId),
        },
        prefsByConnection: prefs,
        undoDeleteToast: { connectionId, group: deletedGroup, formerAssignments },
      })

      clearTimeout(undoTimer)
      undoTimer = setTimeout(() => closeUndoOf(groupId), UNDO_TOAST_DURATION_MS)
      return reply
    },

    restoreGroup: async (group, assignments) => {
      const { ok } = await workbench.library.restoreGroup(group, assignments)
      if (!ok) return false
      closeUndoOf(group.id)
      await get().loadConnectionLibrary(group.connectionId)
      return true
    },

    dismissUndoDeleteToast: () => set({ undoDeleteToast: null }),

    reorderGroups: async (connectionId, category, orderedGroupIds) => {
      const reordered = await workbench.library.reorderGroups(connectionId, category, orderedGroupIds)
      const others = groupsOf(connectionId).filter((group) => group.category !== category)
      set({
        groupsByConnection: { ...get().groupsByConnection, [connectionId]: [...others, ...reordered] },
      })
      return reordered
    },

    assignItems: async (input) => {
      const { connectionId, category } = input
      const inCategory = await workbench.library.setAssignments(input)
      const others = assignmentsOf(connectionId).filter((assignment) => assignment.category !== category)
      set({
        assignmentsByConnection: {
          ...get().assignmentsByConnection,
          [connectionId]: [...others, ...inCategory],
        },
      })
      return inCategory
    },

    promoteSmartGroups: async (input) => {
      const { connectionId, category } = input
      const reply = await workbench.library.promoteSmartGroups(input)
      set({
        groupsByConnection: { ...get().groupsByConnection, [connectionId]: reply.groups },
        assignmentsByConnection: { ...get().assignmentsByConnection, [connectionId]: reply.assignments },
      })
      get().setCategoryPrefs(connectionId, category, OWN_GROUPS_SHOWN)
      return reply
    },
  }
}
