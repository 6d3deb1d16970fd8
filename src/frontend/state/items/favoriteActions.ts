/*
 * Stars and unstars items in the favorites of the active connection and reports each change with a
 * toast. The stores are read through getState at the moment of a call, so the functions also work
 * outside React components. The menu entry takes its icon and label from the favorites as they are
 * when it is built, while its callback goes through the toggle, which looks up the connection
 * again on selection.
 */
import { Star, StarOff } from 'lucide-react'
import { expandSections } from '@/frontend/explorer/explorerStore'
import { getConnectionFavorites, isFavoriteRef } from '@/frontend/library/favorites'
import { useLibraryStore } from '@/frontend/library/libraryStore'
import { showToast } from '@/frontend/shell/toasts'
import { useWorkbenchStore } from '@/frontend/state/workbench/workbenchStore'
import type { MenuAction } from '@/frontend/ui/overlay/menuEntry'
import { type ExplorerItem, getFavoriteRef, getItemLabel } from './explorerItem'

/** For the Library: the explorer's sections stay folded or open as they are. */
export const handleToggleItemFavorite = (item: ExplorerItem): void => {
  const { activeConnectionId } = useWorkbenchStore.getState()
  // Favorites belong to a connection. Without an active one nothing changes and no toast appears.
  if (!activeConnectionId) return
  // The toast follows what the store reports, so it stays right even if the favorites changed
  // after the menu was built.
  const isAdded = useLibraryStore.getState().toggleFavorite(activeConnectionId, getFavoriteRef(item))
  if (isAdded) showToast(`Added "${getItemLabel(item)}" to Favorites`, 'success')
  else showToast(`Removed "${getItemLabel(item)}" from Favorites`)
}

export const favoriteEntry = (item: ExplorerItem): MenuAction => {
  const { activeConnectionId } = useWorkbenchStore.getState()
  const favorites = getConnectionFavorites(useLibraryStore.getState().favoritesMap, activeConnectionId)
  const toggle = () => handleToggleItemFavorite(item)
  if (isFavoriteRef(favorites, getFavoriteRef(item)))
    return { icon: StarOff, label: 'Remove from Favorites', onSelect: toggle }
  // Only adding unfolds the Favorites section, to bring the new star into view. Removing leaves
  // the section as it is.
  const add = () => {
    toggle()
    expandSections('favorites')
  }
  return { icon: Star, label: 'Add to Favorites', onSelect: add }
}

export const clearFavorites = (): void => {
  const { activeConnectionId } = useWorkbenchStore.getState()
  if (!activeConnectionId) return
  useLibraryStore.getState().clearConnectionFavorites(activeConnectionId)
  showToast('Cleared Favorites')
}
