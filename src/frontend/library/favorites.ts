import { readPreference, writePreference } from '@/frontend/shell/preferences'
import { isRecord } from '@/shared/isRecord'
import {
  type ExplorerFavoritesMap,
  type FavoriteRef,
  isValidFavoriteKind,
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
export const addFavoriteRef = (
  map: ExplorerFavoritesMap,
  connectionId: string,
  { kind, id }: FavoriteRef,
): ExplorerFavoritesMap => {
  const favorites = getConnectionFavorites(map, connectionId)
  if (!id || isFavoriteRef(favorites, { kind, id })) return map
  return { ...map, [connectionId]: [...favorites, { kind, id }] }
}

export const removeFavoriteRef = (
  map: ExplorerFavoritesMap,
  connectionId: string,
  ref: FavoriteRef,
): ExplorerFavoritesMap => {
  const favorites = getConnectionFavorites(map, connectionId)
  if (!isFavoriteRef(favorites, ref)) return map
  const remaining = favorites.filter((favorite) => !isSame(favorite, ref))
  return remaining.length ? { ...map, [connectionId]: remaining } : withoutConnection(map, connectionId)
}

const readRefs = (stored: unknown): FavoriteRef[] => {
  const refs: FavoriteRef[] = []
  for (const element of Array.isArray(stored) ? stored : []) {
    if (!isRecord(element)) continue
    const { kind, id } = element
    if (!isValidFavoriteKind(kind) || typeof id !== 'string' || !id) continue
    if (!isFavoriteRef(refs, { kind, id })) refs.push({ kind, id })
  }
  return refs
}

/** Keeps what is valid, connection by connection. */
export const loadFavoritesFromStorage = (): ExplorerFavoritesMap => {
  const stored = readPreference(NAME)
  return Object.fromEntries(
    Object.entries(isRecord(stored) ? stored : {}).flatMap(([connectionId, raw]) => {
      const refs = readRefs(raw)
      return connectionId && refs.length ? [[connectionId, refs]] : []
    }),
  )
}

export const persistFavoritesToStorage = (map: ExplorerFavoritesMap): void => writePreference(NAME, map)
