/*
 * Changes the favourites of a connection in the store and writes each changed map to storage. The
 * helpers hand back the same map object when there is nothing to change, and `keep` takes that
 * identity as the sign to skip both the write and the store update. Toggling is built from adding
 * and removing, so it needs no saving of its own.
 */
import type { ExplorerFavoritesMap } from '@/shared/library/favoriteRef'
import {
  getConnectionFavorites,
  isFavoriteRef,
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
      // Adding a ref that is already stored gives 0, and that count is what turns the toggle into
      // a removal.
      const isNew = get().addFavorites(connectionId, [ref]) > 0
      if (!isNew) get().removeFavorite(connectionId, ref)
      return isNew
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
  }
}
