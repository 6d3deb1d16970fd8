/*
 * Keeps favourites as a map from connection id to a list of refs, and reads and writes that map as
 * one preference. Refs are compared by kind and id, not by object identity, so one built afresh
 * still matches the stored one.
 */
import { readPreference, writePreference } from '@/frontend/shell/preferences'
import {
  type ExplorerFavoritesMap,
  type FavoriteRef,
  parseExplorerFavoritesMap,
} from '@/shared/library/favoriteRef'
import { withoutConnection } from './withoutConnection'

const NAME = 'explorerFavorites'

const isSame = (a: FavoriteRef, b: FavoriteRef): boolean => a.kind === b.kind && a.id === b.id

export const isFavoriteRef = (favorites: readonly FavoriteRef[], ref: FavoriteRef): boolean =>
  favorites.some((favorite) => isSame(favorite, ref))

export const getConnectionFavorites = (
  map: ExplorerFavoritesMap,
  connectionId: string | null,
): FavoriteRef[] => (connectionId && map[connectionId]) || []

/** The same map when nothing changes, as below. */
export const removeFavoriteRef = (
  map: ExplorerFavoritesMap,
  connectionId: string,
  ref: FavoriteRef,
): ExplorerFavoritesMap => {
  const favorites = getConnectionFavorites(map, connectionId)
  // Handing back the map itself lets a caller see by identity that there is nothing to save.
  if (!isFavoriteRef(favorites, ref)) return map
  const remaining = favorites.filter((favorite) => !isSame(favorite, ref))
  // An emptied list is not stored under the connection: the last favourite to go takes the other
  // branch.
  return remaining.length ? { ...map, [connectionId]: remaining } : withoutConnection(map, connectionId)
}

export const loadFavoritesFromStorage = (): ExplorerFavoritesMap =>
  parseExplorerFavoritesMap(readPreference(NAME))

export const persistFavoritesToStorage = (map: ExplorerFavoritesMap): void => writePreference(NAME, map)
