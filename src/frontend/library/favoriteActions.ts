import type { ExplorerFavoritesMap } from '@/shared/library/favoriteRef'
import {
  addFavoriteRef,
  getConnectionFavorites,
  isFavoriteRef,
  loadFavoritesFromStorage,
  persistFavoritesToStorage,
  removeFavoriteRef,
} from './favorites'
import type { FavoriteActions, LibraryActionGroup } from './libraryStoreState'
import { withoutConnection } from './withoutConnection'

export const createFavoriteActions: LibraryActionGroup<FavoriteActions> = (set, get) => {
  const keep = (favoritesMap: ExplorerFavoritesMap) => {
    if (favoritesMap === get().favoritesMap) return
    persistFavoritesToStorage(favoritesMap)
    set({ favoritesMap })
  }

  return {
    toggleFavorite: (connectionId, ref) => {
      if (!connectionId) return false
      const { favoritesMap } = get()
      const isNew = !isFavoriteRef(getConnectionFavorites(favoritesMap, connectionId), ref)
      keep((isNew ? addFavoriteRef : removeFavoriteRef)(favoritesMap, connectionId, ref))
      return isNew
    },

    addFavorite: (connectionId, ref) => {
      if (connectionId) keep(addFavoriteRef(get().favoritesMap, connectionId, ref))
    },

    addFavorites: (connectionId, refs) => {
      const { favoritesMap } = get()
      const favorites = getConnectionFavorites(favoritesMap, connectionId)
      const added = refs.filter((ref) => !isFavoriteRef(favorites, ref))
      if (added.length > 0) keep({ ...favoritesMap, [connectionId]: [...favorites, ...added] })
      return added.length
    },

    removeFavorite: (connectionId, ref) => {
      if (connectionId) keep(removeFavoriteRef(get().favoritesMap, connectionId, ref))
    },

    clearConnectionFavorites: (connectionId) => {
      if (connectionId) keep(withoutConnection(get().favoritesMap, connectionId))
    },

    reloadFavorites: () => set({ favoritesMap: loadFavoritesFromStorage() }),
  }
}
