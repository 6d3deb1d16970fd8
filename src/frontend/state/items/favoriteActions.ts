import { Star, StarOff } from 'lucide-react'
import { expandSections } from '@/frontend/explorer/explorerStore'
import { getConnectionFavorites, isFavoriteRef } from '@/frontend/library/favorites'
import { useLibraryStore } from '@/frontend/library/libraryStore'
import { showToast } from '@/frontend/shell/toasts'
import { useWorkbenchStore } from '@/frontend/state/workbench/workbenchStore'
import type { MenuAction } from '@/frontend/ui/overlay/menuEntry'
import { type ExplorerItem, getFavoriteRef, getItemLabel } from './explorerItem'

const tellOfStar = (item: ExplorerItem, isAdded: boolean): void =>
  isAdded
    ? showToast(`Added "${getItemLabel(item)}" to Favorites`, 'success')
    : showToast(`Removed "${getItemLabel(item)}" from Favorites`)

/** For the Library: the explorer's sections stay folded or open as they are. */
export const handleToggleItemFavorite = (item: ExplorerItem): void => {
  const { activeConnectionId } = useWorkbenchStore.getState()
  if (!activeConnectionId) return
  tellOfStar(item, useLibraryStore.getState().toggleFavorite(activeConnectionId, getFavoriteRef(item)))
}

const addFavorite = (item: ExplorerItem): void => {
  const { activeConnectionId } = useWorkbenchStore.getState()
  if (!activeConnectionId) return
  useLibraryStore.getState().addFavorite(activeConnectionId, getFavoriteRef(item))
  expandSections('favorites')
  tellOfStar(item, true)
}

const removeFavorite = (item: ExplorerItem): void => {
  const { activeConnectionId } = useWorkbenchStore.getState()
  if (!activeConnectionId) return
  useLibraryStore.getState().removeFavorite(activeConnectionId, getFavoriteRef(item))
  tellOfStar(item, false)
}

export const favoriteEntry = (item: ExplorerItem): MenuAction => {
  const { activeConnectionId } = useWorkbenchStore.getState()
  const favorites = getConnectionFavorites(useLibraryStore.getState().favoritesMap, activeConnectionId)
  return isFavoriteRef(favorites, getFavoriteRef(item))
    ? { icon: StarOff, label: 'Remove from Favorites', onSelect: () => removeFavorite(item) }
    : { icon: Star, label: 'Add to Favorites', onSelect: () => addFavorite(item) }
}

export const clearFavorites = (): void => {
  const { activeConnectionId } = useWorkbenchStore.getState()
  if (!activeConnectionId) return
  useLibraryStore.getState().clearConnectionFavorites(activeConnectionId)
  showToast('Cleared Favorites')
}
