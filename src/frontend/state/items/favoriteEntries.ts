/*
 * Builds the menu entry that adds an item to the favorites or removes it, whichever fits the
 * active connection's favorites at that moment, followed by a separator.
 */
import { Star, StarOff } from 'lucide-react'
import { getConnectionFavorites, isFavoriteRef } from '@/frontend/library/favorites'
import { useLibraryStore } from '@/frontend/library/libraryStore'
import { useWorkbenchStore } from '@/frontend/state/workbench/workbenchStore'
import type { MenuEntries } from '@/frontend/ui/overlay/menuEntry'
import { type ExplorerItem, getFavoriteRef } from './explorerItem'
import { addFavorite, removeFavorite } from './favoriteActions'

export const favoriteEntries = (item: ExplorerItem): MenuEntries => {
  const { activeConnectionId } = useWorkbenchStore.getState()
  // The separator goes too when there is no connection, so a menu never gets a divider with
  // nothing above it from here.
  if (!activeConnectionId) return []
  const favorites = getConnectionFavorites(useLibraryStore.getState().favoritesMap, activeConnectionId)
  return [
    isFavoriteRef(favorites, getFavoriteRef(item))
      ? { icon: StarOff, label: 'Remove from Favorites', onSelect: () => removeFavorite(item) }
      : { icon: Star, label: 'Add to Favorites', onSelect: () => addFavorite(item) },
    { kind: 'separator' },
  ]
}
