import { create } from 'zustand'
import { createCategoryActions } from './categoryActions'
import { createFavoriteActions } from './favoriteActions'
import { loadFavoritesFromStorage } from './favorites'
import { createGroupActions } from './groupActions'
import type { LibraryStore } from './libraryStoreState'
import { loadLibraryPrefsMap } from './prefsMap'
import { createRecencyActions } from './recencyActions'
import { loadLibraryMruMap } from './recencyMap'

/** Groups, recency, favourites and preferences of every connection, and what the Library tab is at. */
export const useLibraryStore = create<LibraryStore>((set, get) => ({
  activeCategory: 'tables',
  initialSearchQuery: '',
  pendingNewGroupRequest: null,
  groupsByConnection: {},
  assignmentsByConnection: {},
  mruByConnection: loadLibraryMruMap(),
  prefsByConnection: loadLibraryPrefsMap(),
  favoritesMap: loadFavoritesFromStorage(),
  selectedItemKeys: [],
  lastPromotedKey: null,
  undoDeleteToast: null,
  ...createRecencyActions(set, get),
  ...createCategoryActions(set, get),
  ...createGroupActions(set, get),
  ...createFavoriteActions(set, get),
}))
