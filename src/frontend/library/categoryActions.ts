/*
 * Store actions for the category in view, its preferences, the selection and the request for a new
 * group. Changes of preferences all pass through `setCategoryPrefs`, which saves them as well as
 * setting them; the rest is only set in the store.
 */
import type { CategoryActions, LibraryActionGroup } from './libraryStoreState'
import { getEffectiveCategoryPrefs, saveLibraryPrefsMap, updateCategoryLibraryPrefs } from './prefsMap'

/**
 * Returns a new array: `['a', 'b']` with `'a'` gives `['b']`, and once more gives `['b', 'a']`.
 */
const toggled = (values: readonly string[], value: string): string[] =>
  values.includes(value) ? values.filter((other) => other !== value) : [...values, value]

export const createCategoryActions: LibraryActionGroup<CategoryActions> = (set, get) => {
  // Counts for as long as the store lives; the first request gets 1.
  let newGroupReqSeq = 0

  return {
    // An empty `initialSearch` overwrites the stored one, a missing one leaves it. The selection
    // is cleared unless the caller says otherwise.
    setActiveCategory: (activeCategory, { initialSearch, clearSelection = true } = {}) =>
      set({
        activeCategory,
        ...(initialSearch !== undefined && { initialSearchQuery: initialSearch }),
        ...(clearSelection && { selectedItemKeys: [] }),
      }),

    // Hands the search out once: the next call gets an empty string.
    consumeInitialSearchQuery: () => {
      const { initialSearchQuery } = get()
      if (initialSearchQuery) set({ initialSearchQuery: '' })
      return initialSearchQuery
    },

    // Leaves the selection as it is, unlike a plain change of category.
    requestOpenNewGroupModal: (connectionId, category, itemKeys = []) =>
      set({
        activeCategory: category,
        pendingNewGroupRequest: {
          connectionId,
          category,
          ...(itemKeys.length > 0 && { initialItemKeys: itemKeys }),
          seq: ++newGroupReqSeq,
        },
      }),

    clearPendingNewGroupRequest: () => set({ pendingNewGroupRequest: null }),

    setCategoryPrefs: (connectionId, category, patch) => {
      if (!connectionId) return
      const prefsByConnection = updateCategoryLibraryPrefs(
        get().prefsByConnection,
        connectionId,
        category,
        patch,
      )
      // The same new map is saved and set, so the two agree.
      saveLibraryPrefsMap(prefsByConnection)
      set({ prefsByConnection })
    },

    toggleGroupCollapsed: (connectionId, category, sectionId) => {
      if (!sectionId) return
      const { prefsByConnection, groupsByConnection, setCategoryPrefs } = get()
      // Starts from the effective preferences, not the stored ones, so that the toggle also works
      // where nothing has been stored.
      const prefs = getEffectiveCategoryPrefs(prefsByConnection, groupsByConnection, connectionId, category)
      setCategoryPrefs(connectionId, category, {
        collapsedGroupIds: toggled(prefs.collapsedGroupIds, sectionId),
      })
    },

    toggleItemSelected: (itemKey) => {
      if (itemKey) set({ selectedItemKeys: toggled(get().selectedItemKeys, itemKey) })
    },

    // Drops empty and repeated keys, keeping the first order: `['a', '', 'a', 'b']` gives `['a',
    // 'b']`.
    setSelectedItemKeys: (itemKeys) => set({ selectedItemKeys: [...new Set(itemKeys.filter(Boolean))] }),

    clearSelection: () => set({ selectedItemKeys: [] }),
  }
}
